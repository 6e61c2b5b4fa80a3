#ifdef FRAGMENT
uniform vec4 _Color;
void main() { Pixel = texture(_MainTex, SourcePoint()) * _Color; }
#endif
