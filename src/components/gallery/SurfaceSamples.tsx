/*
 * Shows headers, frosted surfaces, search controls and a tab bar as samples. Their back and tap
 * callbacks do nothing; the one piece of state is the search text, which goes into SearchField and
 * comes back through setQuery. The tab bar is built from the tabs list, with TabSample drawing
 * each entry and the first one selected for good.
 */
import { useState } from "react";
import text from "../../theme/text.module.css";
import { UnreadBadge } from "../badge/UnreadBadge.tsx";
import { IconButton } from "../controls/IconButton.tsx";
import { FrostedCard } from "../frosted/FrostedCard.tsx";
import { FrostedFloatingBar } from "../frosted/FrostedFloatingBar.tsx";
import { FrostedPill } from "../frosted/FrostedPill.tsx";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import { SearchField } from "../frosted/SearchField.tsx";
import { SearchPill } from "../frosted/SearchPill.tsx";
import { AppIcon, type AppIconName } from "../icons/AppIcon.tsx";
import { NavHeader } from "../NavHeader.tsx";
import { Hoverable } from "../pressable/Hoverable.tsx";
import styles from "./Gallery.module.css";
import { Section } from "./Section.tsx";

/**
 * Each label starts with the three letters "tab", which TabSample cuts off before showing it. The
 * whole label is also the React key, so it has to be unique.
 */
const tabs: readonly [AppIconName, string][] = [
  ["chatSolid", "tabMessages"],
  ["topics", "tabChannels"],
  ["person", "tabContacts"],
  ["aperture", "tabMoments"],
];

export function SurfaceSamples() {
  // Kept here because SearchField takes its value from outside; SearchPill above it only gets a
  // tap handler.
  const [query, setQuery] = useState("");
  return (
    <>
      <NavHeader
        title="Settings"
        onBack={() => {}}
        trailing={<IconButton icon="more" label="More" target={36} />}
      />
      <Section title="Headers">
        <div className={styles.stack}>
          <NavHeader title="Without anything to go back to" />
          <NavHeader
            title="A name so long that no header in the world could ever show all of it"
            onBack={() => {}}
          />
        </div>
      </Section>
      <Section title="Frosted surfaces">
        <div className={styles.row}>
          {(["thin", "regular", "thick"] as const).map((blur) => (
            <FrostedSurface
              key={blur}
              blur={blur}
              cornerRadius={22}
              padding={16}
              border
              shadow
              width={92}
              height={72}
            >
              {blur}
            </FrostedSurface>
          ))}
          <FrostedSurface cornerRadius={22} padding={16} border accent="var(--brand)" width={92} height={72}>
            accent
          </FrostedSurface>
          <FrostedSurface
            cornerRadius={22}
            padding={16}
            border
            tint="rgb(255 149 0 / 0.3)"
            width={92}
            height={72}
          >
            tint
          </FrostedSurface>
        </div>
        <div className={styles.stack}>
          <FrostedCard shadow>
            <p style={{ margin: 16 }} className={text.body}>
              A card with text of its own, long enough to run over two lines on a phone.
            </p>
          </FrostedCard>
          <SearchPill onTap={() => {}} />
          <SearchField value={query} onChange={setQuery} />
        </div>
        <FrostedFloatingBar blur="thick" height={52} outerPadding={0}>
          <div style={{ display: "flex", height: "100%" }}>
            {tabs.map(([icon, label], index) => (
              <TabSample key={label} icon={icon} label={label} isSelected={index === 0} />
            ))}
          </div>
        </FrostedFloatingBar>
      </Section>
    </>
  );
}

function TabSample({ icon, label, isSelected }: { icon: AppIconName; label: string; isSelected: boolean }) {
  // Set on the span around both parts, so icon and text share it: AppIcon gets no colour of its
  // own here and fills with currentColor.
  const color = isSelected ? "var(--brand)" : "var(--color-secondary-label)";
  // Built once for both branches below, so selection changes what surrounds the content and its
  // colour, not its layout. The slice drops three characters: "tabMessages" becomes "Messages".
  const content = (
    <span className={text.tiny} style={{ display: "grid", justifyItems: "center", gap: 2, color }}>
      <AppIcon icon={icon} size={22} />
      {label.slice(3)}
    </span>
  );
  // The relative position is there for the badge, whose top 2 and right 12 would otherwise count
  // from some box further out. With flex: 1 the tabs share the bar's width.
  return (
    <Hoverable
      cornerRadius={24}
      style={{ position: "relative", flex: 1, display: "grid", placeItems: "center" }}
    >
      {isSelected ? (
        <FrostedPill accent="var(--brand)" padding="4px 8px">
          {content}
        </FrostedPill>
      ) : (
        content
      )}
      {isSelected && <UnreadBadge count={7} style={{ position: "absolute", top: 2, right: 12 }} />}
    </Hoverable>
  );
}
