namespace Skeleton.Gpu;

public partial class SkinedMeshGenerator
{
    public struct Settings
    {
        /// <summary>How much deeper each slot lies than the one before it.</summary>
        public float zSpacing;

        /// <summary>Vertex colours are premultiplied by alpha.</summary>
        public bool pmaVertexColors;

        /// <summary>Texture channels 1 and 2 carry the slot's dark colour.</summary>
        public bool tintBlack;

        /// <summary>With <see cref="tintBlack"/>, additive slots keep their alpha.</summary>
        public bool canvasGroupTintBlack;

        public bool calculateTangents;
        public bool addNormals;

        /// <summary>No effect: triangles are always rebuilt.</summary>
        public bool immutableTriangles;

        public static Settings Default => new() { pmaVertexColors = true };
    }
}
