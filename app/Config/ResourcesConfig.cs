using Engine;

/// <summary>Where the game's logic finds its resources.</summary>
public class ResourcesConfig : ConfigurationAsset
{
    [Stored]
    public string BasePath = "Assets/GameResources/cn";

    [Stored]
    public string UIWindowPath = "UI/WindowTemplates";

    [Stored]
    public string TableDataPath = "Tables";

    [Stored]
    public string ScenePath = "Scenes";

    [Stored]
    public string UIEffectPath = "Effect/UI";

    [Stored]
    public string BattleEffectPath = "Effect/Battle";

    [Stored]
    public string AudioPath = "Audio";

    [Stored]
    public string UITexPath = "UI/UITex";

    [Stored]
    public string UIBigSpritePath = "UI/UITex/BigTex";

    [Stored]
    public string UISpriteAtlasPath = "UI/UITex/Atlas";

    [Stored]
    public string RaceTemplatePath = "Hero";

    [Stored]
    public string ExpressionTemplatePath = "Expression";

    [Stored]
    public string MapTexPath = "Terrain";

    [Stored]
    public string MapSkeletonPath = "RankMap";

    [Stored]
    public string UISkeletonPath = "UI/Skeleton";
}
