import { AppIcon } from "../icons/AppIcon.tsx";

export function SavedMessagesAvatar({ size }: { size: number }) {
  return (
    <span
      aria-hidden
      style={{
        display: "grid",
        placeItems: "center",
        flex: "none",
        width: size,
        height: size,
        borderRadius: "50%",
        background: "var(--brand-fill)",
        color: "#fff",
      }}
    >
      <AppIcon icon="savedMessagesSolid" size={0.46 * size} />
    </span>
  );
}
