/*
 * Draws the prints and codes of the boards as textured rectangles. Fill loads a texture for each
 * picture and finally one buffer with the corners of them all; Settle describes that buffer in a
 * vertex array, and then Draw can show any run of sheets. Sheet i owns the corners 6i to 6i + 5,
 * so the list and the buffer must keep the same order. Buffers and textures can be shared between
 * contexts but vertex arrays can't, so Settle, Draw and Leave belong in the same context.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Lumavo.Simulation.View;

/// <summary>The printed pictures and codes of the boards.</summary>
internal sealed unsafe class Sheets : IDisposable
{
    private readonly GL gl;
    private readonly PlaceProgram program;
    private readonly uint buffer;
    private uint array;
    private readonly List<(uint Texture, Vector3 Facing)> sheets = [];

    public Sheets(GL gl, PlaceProgram program)
    {
        (this.gl, this.program) = (gl, program);
        buffer = gl.GenBuffer();
    }

    public int Count => sheets.Count;

    /// <summary>The first sheets, prints and codes in turn, show all kinds of sides that pictures have.</summary>
    public int Shapes => Math.Min(2, Count);

    /// <summary>Brings the pictures onto the card, a board with every step.</summary>
    public IEnumerable<bool> Fill(IReadOnlyList<Paper> papers)
    {
        // As an iterator, Fill does nothing until it is stepped through.
        var corners = new List<float>();
        foreach (var paper in papers)
        {
            var place = paper.Place;
            Add(paper.Print, place, place.Centre, place.Size);
            if (paper.Code != null) Add(paper.Code, place, place.CodeCentre, new Vector2(place.CodeSize));
            // The buffer is filled only after the last paper: with three papers, the fourth step
            // does it. Stopping earlier leaves textures without corners.
            yield return true;
        }
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.BufferData<float>(BufferTargetARB.ArrayBuffer, CollectionsMarshal.AsSpan(corners), BufferUsageARB.StaticDraw);

        void Add(SKBitmap picture, PrintPlace place, Vector3 centre, Vector2 size)
        {
            var (right, up) = (place.Right * (size.X / 2), Vector3.UnitY * (size.Y / 2));
            // Lifted a little off the board, as two surfaces in one plane would flicker.
            var lifted = centre + place.Facing * 0.004f;
            foreach (var (x, y) in new[] { (-1, -1), (-1, 1), (1, 1), (-1, -1), (1, 1), (1, -1) })
            {
                var corner = lifted + right * x + up * y;
                // The picture's first row is its top, so v runs downwards: y = 1 gives 0 and y =
                // −1 gives 1.
                corners.AddRange([corner.X, corner.Y, corner.Z, (x + 1) / 2f, (1 - y) / 2f]);
            }
            sheets.Add((Texture(picture), place.Facing));
        }
    }

    public void Settle()
    {
        array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        // Each corner has five floats, 20 bytes, with the texture coordinates after the 12 of the
        // position. The call remembers the buffer bound at this moment, so that must be bound
        // before.
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, 20, (void*)0);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, 20, (void*)12);
        gl.EnableVertexAttribArray(0);
        gl.EnableVertexAttribArray(1);
        gl.BindVertexArray(0);
    }

    public void Leave()
    {
        // Textures and buffer stay, so Settle can follow again.
        gl.DeleteVertexArray(array);
        array = 0;
    }

    /// <summary>
    /// first + count must not exceed Count, or the list throws.
    /// </summary>
    public void Draw(in Matrix4x4 clip, Daylight light, int first, int count)
    {
        if (count == 0) return;
        program.Use();
        program.Set("view", clip);
        gl.BindVertexArray(array);
        for (var i = first; i < first + count; i++)
        {
            var (texture, facing) = sheets[i];
            // Only sheets turned towards the sun get its share; Max keeps those turned away from
            // being darkened by a negative product.
            var lit = light.Sky * 0.75f + light.Ground * 0.35f + light.Sun * (0.32f * Math.Max(0, Vector3.Dot(facing, light.ToSun)));
            // A lower limit keeps prints visible: 0.62 by day, and about 0.34 when Night is 1.
            lit = Vector3.Max(lit, new Vector3(0.62f * (1 - light.Night * 0.45f)));
            program.Set("light", Vector3.SquareRoot(lit));
            program.Set("paper", 4, TextureTarget.Texture2D, texture);
            gl.DrawArrays(PrimitiveType.Triangles, i * 6, 6);
        }
    }

    private uint Texture(SKBitmap picture)
    {
        var texture = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, texture);
        // OpenGL copies the pixels before it returns, so the bitmap isn't needed for drawing. Its
        // pixels must be four bytes each, in the order red, green, blue, alpha.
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
        // The vertex array is left to Leave, and the program to whoever passed it in.
        foreach (var (texture, _) in sheets) gl.DeleteTexture(texture);
        gl.DeleteBuffer(buffer);
    }
}
