// A slanted band of light on a text. Its place and width count in hundreds of units; it starts 200 to the left.
precision mediump float;
varying vec2 v_texCoord;
varying vec4 v_color;
uniform sampler2D u_texture;
uniform vec2 texture_size;
uniform float light_factor;
uniform float light_offset;
uniform float light_size;
uniform vec3 light_color;

void main() {
    vec4 colour = texture2D(u_texture, v_texCoord);
    vec2 place = v_texCoord * texture_size / 100.0;
    float away = abs(place.x + 0.4 * place.y + 2.0 - light_offset);
    float light = clamp((light_size - away) * light_factor / 2.0, 0.0, 1.0);
    gl_FragColor = vec4(mix(colour.rgb, light_color * colour.a, light), colour.a) * v_color;
}
