import { useState } from "react";
import { Button } from "../controls/Button.tsx";
import { IconButton } from "../controls/IconButton.tsx";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { TextField } from "../controls/TextField.tsx";
import { FrostedCard } from "../frosted/FrostedCard.tsx";
import { AppIcon } from "../icons/AppIcon.tsx";
import { DesktopClickable } from "../pressable/DesktopClickable.tsx";
import { InsetDivider } from "../settings/InsetDivider.tsx";
import { SettingsCard } from "../settings/SettingsCard.tsx";
import { SettingsRow } from "../settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../settings/SettingsSwitchRow.tsx";
import styles from "./Gallery.module.css";
import { Section } from "./Section.tsx";

export function ControlSamples() {
  const [isOn, setOn] = useState(true);
  const [name, setName] = useState("");
  return (
    <>
      <Section title="Settings">
        <div className={styles.stack}>
          <SettingsCard>
            <SettingsRow
              title="Appearance"
              value="System"
              leading={<AppIcon icon="palette" size={20} color="var(--brand)" />}
            />
            <InsetDivider inset={48} />
            <SettingsRow
              title="Language"
              value="A value that is far too long for the little room that a row has"
              leading={<AppIcon icon="globe" size={20} color="var(--brand)" />}
            />
            <InsetDivider inset={48} />
            <SettingsRow title="A title that is too long as well, and takes a second line" value="On" />
          </SettingsCard>
          <SettingsCard>
            <SettingsSwitchRow title="Show message previews" value={isOn} onChange={setOn} />
            <InsetDivider />
            <SettingsSwitchRow title="Not available here" value={false} onChange={() => {}} disabled />
          </SettingsCard>
        </div>
      </Section>
      <Section title="Buttons and fields">
        <div className={styles.row}>
          <Button>Cancel</Button>
          <Button kind="primary">Continue</Button>
          <Button kind="destructive">Delete</Button>
          <Button kind="primary" busy style={{ width: 100 }} />
          <Button disabled>Disabled</Button>
        </div>
        <div className={styles.row}>
          <IconButton icon="search" label="Search" />
          <IconButton icon="plus" label="Add" color="var(--brand)" />
          <IconButton icon="trash" label="Delete" color="var(--tag-red)" />
          <IconButton icon="phone" label="Call" disabled />
          <DesktopClickable cornerRadius={12} style={{ padding: 10 }} onTap={() => {}}>
            Hover me
          </DesktopClickable>
          <ProgressRing />
          <ProgressRing size={32} stroke={3} fraction={0.6} trackColor="var(--color-separator)" />
        </div>
        <FrostedCard>
          <div style={{ padding: 16 }}>
            <TextField value={name} onChange={setName} placeholder="First name" />
          </div>
        </FrostedCard>
      </Section>
    </>
  );
}
