/*
 * Measures two jobs of the engine against a library that does the same work: ten rays among a
 * thousand boxes beside Jitter2's tree, and 10 ms of sixteen looping sounds beside SDL's audio
 * streams. Run calls the four measurements one after another; each prepares its world or sounds
 * first and hands Cost.OfFrames only the work of one frame. Both sides of a pair draw their input
 * from the same helpers, Place and Aim or Noise, so that the ratio compares like with like.
 */
using System.Numerics;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;
using Lumavo.Engine;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Bench;

/// <summary>Rays against a thousand boxes that move, and sixteen sounds at once.</summary>
public static class MediaBench
{
    /// <summary>
    /// Block counts the samples of one channel in 10 ms at 48,000 Hz, so a stereo buffer holds 960
    /// floats.
    /// </summary>
    private const int Boxes = 1000, Rays = 10, Sounds = 16, Block = 480;

    public static void Run()
    {
        Report.Compare($"{Rays} rays among {Boxes:N0} moving boxes", limit: 1, OurRays(), "a physics library's tree", TreeRays());
        Report.Compare($"10 ms of {Sounds} sounds at 44,100 Hz", limit: 6, OurSounds(), "SDL's own resampler", PlainSounds());
    }

    /// <summary>
    /// Forty boxes to a row and 25 rows, at depths 10 to 16. The height climbs by 0.01 a frame and
    /// falls back after 50, so no box rests: box 85 in frame 3 stands at (-15, -9.97, 11).
    /// </summary>
    private static Vector3 Place(int box, int frame) => new(box % 40 - 20, box / 40 - 12 + 0.01f * (frame % 50), 10 + box % 7);

    private static Vector3 Aim(int ray) => Vector3.Normalize(new(ray * 0.2f - 1, 0.1f, 1));

    private static Cost OurRays()
    {
        Host.Reset();
        Host.Start();
        var nodes = Enumerable.Range(0, Boxes).Select(_ => new Node("Box").Add(new BoxCollider { Size = new(0.8f) }).Node).ToArray();
        var (frame, hits) = (0, 0);
        var cost = Cost.OfFrames(() =>
        {
            frame++;
            // The boxes move before the rays are cast, so following them is part of the measured
            // time, not the search alone.
            for (var i = 0; i < Boxes; i++) nodes[i].LocalPosition = Place(i, frame);
            for (var i = 0; i < Rays; i++)
                if (Collisions.Nearest(new Ray(Vector3.Zero, Aim(i))) != null) hits++;
        });
        Host.Reset();
        // Hits add up over the warm-up too. With none at all the rays would have met nothing, and
        // their time would say nothing.
        return hits > 0 ? cost : throw new InvalidOperationException("No ray hit anything.");
    }

    /// <summary>
    /// World.Step isn't called: the time holds the moves and the rays, without any simulated
    /// physics.
    /// </summary>
    private static Cost TreeRays()
    {
        using var world = new World();
        var bodies = Enumerable.Range(0, Boxes).Select(_ =>
        {
            var body = world.CreateRigidBody();
            body.AddShape(new BoxShape(0.8f));
            return body;
        }).ToArray();
        var frame = 0;
        return Cost.OfFrames(() =>
        {
            frame++;
            for (var i = 0; i < Boxes; i++)
            {
                var place = Place(i, frame);
                bodies[i].Position = new JVector(place.X, place.Y, place.Z);
            }
            for (var i = 0; i < Rays; i++)
            {
                var aim = Aim(i);
                world.DynamicTree.RayCast(JVector.Zero, new JVector(aim.X, aim.Y, aim.Z), null, null, out IDynamicTreeProxy? _, out _, out _);
            }
        });
    }

    private static short[] Noise()
    {
        // The fixed seed gives both sides the same second of noise.
        var random = new Random(1);
        return [.. Enumerable.Range(0, 44100).Select(_ => (short)random.Next(-8000, 8000))];
    }

    private static Cost OurSounds()
    {
        var mixer = new Mixer();
        var noise = new Sound(Noise(), 1, 44100);
        for (var i = 0; i < Sounds; i++) mixer.Add(new Take(noise, i * 1000) { Loop = true });
        var heard = new float[2 * Block];
        return Cost.OfFrames(() => mixer.Render(heard));
    }

    private static unsafe Cost PlainSounds()
    {
        var noise = Noise();
        var from = new SDL_AudioSpec { format = SDL_AUDIO_S16, channels = 1, freq = 44100 };
        var to = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = 48000 };
        var streams = new nint[Sounds];
        for (var i = 0; i < Sounds; i++) streams[i] = (nint)SDL_CreateAudioStream(&from, &to);
        var (one, all) = (new float[2 * Block], new float[2 * Block]);
        var cost = Cost.OfFrames(() =>
        {
            Array.Clear(all);
            foreach (var stream in streams)
            {
                // 441 samples at 44,100 Hz last as long as 480 at 48,000 Hz, so each frame puts in
                // as much time as it takes out and the queue doesn't grow.
                fixed (short* data = noise) SDL_PutAudioStreamData((SDL_AudioStream*)stream, (nint)data, 441 * sizeof(short));
                fixed (float* data = one) SDL_GetAudioStreamData((SDL_AudioStream*)stream, (nint)data, 2 * Block * sizeof(float));
                for (var i = 0; i < all.Length; i++) all[i] += one[i];
            }
        });
        // The streams are native memory that the garbage collector doesn't free, and the frames
        // use them until OfFrames returns.
        foreach (var stream in streams) SDL_DestroyAudioStream((SDL_AudioStream*)stream);
        return cost;
    }
}
