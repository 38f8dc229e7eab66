// The silhouette of a text, widened all around and lengthened downwards, on a sprite that is that much bigger.
precision mediump float;
varying vec2 v_texCoord;
varying vec4 v_color;
uniform sampler2D u_texture;
uniform vec2 texture_size;
uniform float edge_size;
uniform float shadow_size;
uniform vec3 color;

float cover(vec2 place) {
    vec2 inside = step(vec2(0.0), place) * step(place, texture_size);
    return texture2D(u_texture, place / texture_size).a * inside.x * inside.y;
}

void main() {
    vec2 place = v_texCoord * texture_size - edge_size;
    float alpha = 0.0;
    for (int i = 0; i < 12; ++i) {
        vec2 near = place + edge_size * vec2(cos(float(i) * 0.5236), sin(float(i) * 0.5236));
        alpha = max(alpha, max(cover(near), cover(near - vec2(0.0, shadow_size))));
    }
    gl_FragColor = vec4(color, 1.0) * alpha * v_color.a;
}
