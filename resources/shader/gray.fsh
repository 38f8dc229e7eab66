precision mediump float;
varying vec2 v_texCoord;
varying vec4 v_color;
uniform sampler2D u_texture;

void main() {
    vec4 colour = texture2D(u_texture, v_texCoord) * v_color;
    gl_FragColor = vec4(vec3(dot(colour.rgb, vec3(0.3, 0.59, 0.11))), colour.a);
}
