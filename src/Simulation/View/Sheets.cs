using System.Numerics;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Lumavo.Simulation.View;

/// <summary>The printed pictures and codes of the boards.</summary>
internal sealed unsafe class Sheets : IDisposable
{
    private readonly GL gl;
    private readonly PlaceProgram program;
    private readonly uint array, buffer;
    private readonly List<(uint Texture, Vector3 Facing)> sheets = [];

    public Sheets(GL gl)
    {
        this.gl = gl;
        program = new PlaceProgram(gl, "Sheet.vert", "Sheet.frag");
        (array, buffer) = (gl.GenVertexArray(), gl.GenBuffer());
    }

    /// <summary>Brings the pictures onto the card, a board with every step.</summary>
    public IEnumerable<bool> Fill(IReadOnlyList<Paper> papers)
    {
        var corners = new List<float>();
        foreach (var paper in papers)
        {
            var place = paper.Place;
            Add(paper.Print, place, place.Centre, place.Size);
            if (paper.Code != null) Add(paper.Code, place, place.CodeCentre, new Vector2(place.CodeSize));
            yield return true;
        }
        Lay(corners);

        void Add(SKBitmap picture, PrintPlace place, Vector3 centre, Vector2 size)
        {
            var (right, up) = (place.Right * (size.X / 2), Vector3.UnitY * (size.Y / 2));
            var lifted = centre + place.Facing * 0.004f;
            foreach (var (x, y) in new[] { (-1, -1), (-1, 1), (1, 1), (-1, -1), (1, 1), (1, -1) })
            {
                var corner = lifted + right * x + up * y;
                corners.AddRange([corner.X, corner.Y, corner.Z, (x + 1) / 2f, (1 - y) / 2f]);
            }
            sheets.Add((Texture(picture), place.Facing));
        }
    }

    public void Draw(in Matrix4x4 clip, Daylight light)
    {
        if (sheets.Count == 0) return;
        program.Use();
        program.Set("view", clip);
        gl.BindVertexArray(array);
        for (var i = 0; i < sheets.Count; i++)
        {
            var (texture, facing) = sheets[i];
            var lit = light.Sky * 0.75f + light.Ground * 0.35f + light.Sun * (0.32f * Math.Max(0, Vector3.Dot(facing, light.ToSun)));
            lit = Vector3.Max(lit, new Vector3(0.62f * (1 - light.Night * 0.45f)));
            program.Set("light", Vector3.SquareRoot(lit));
            program.Set("paper", 4, TextureTarget.Texture2D, texture);
            gl.DrawArrays(PrimitiveType.Triangles, i * 6, 6);
        }
    }

    private void Lay(List<float> corners)
    {
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.BufferData<float>(BufferTargetARB.ArrayBuffer, System.Runtime.InteropServices.CollectionsMarshal.AsSpan(corners), BufferUsageARB.StaticDraw);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, 20, (void*)0);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, 20, (void*)12);
        gl.EnableVertexAttribArray(0);
        gl.EnableVertexAttribArray(1);
        gl.BindVertexArray(0);
    }

    private uint Texture(SKBitmap picture)
    {
        var texture = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, texture);
        gl.TexImage2D(
            TextureTarget.Texture2D, 0, InternalFormat.Rgba8, (uint)picture.Width, (uint)picture.Height, 0,
            PixelFormat.Rgba, PixelType.UnsignedByte, (void*)picture.GetPixels());
        gl.GenerateMipmap(TextureTarget.Texture2D);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)GLEnum.LinearMipmapLinear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, (TextureParameterName)0x84FE, 8f);
        return texture;
    }

    public void Dispose()
    {
        foreach (var (texture, _) in sheets) gl.DeleteTexture(texture);
        program.Dispose();
        gl.DeleteVertexArray(array);
        gl.DeleteBuffer(buffer);
    }
}
