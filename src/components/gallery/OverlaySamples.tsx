import { Button } from "../controls/Button.tsx";
import { NavHeader } from "../NavHeader.tsx";
import { confirmDialog } from "../overlay/confirmDialog.tsx";
import { showPopupMenu } from "../overlay/popup/showPopupMenu.tsx";
import { showAdaptiveMediaRoute } from "../overlay/showAdaptiveMediaRoute.ts";
import { showAdaptiveSheet } from "../overlay/showAdaptiveSheet.tsx";
import { showToast } from "../overlay/showToast.ts";
import { TDImage } from "../pictures/TDImage.tsx";
import { InsetDivider } from "../settings/InsetDivider.tsx";
import { SettingsRow } from "../settings/SettingsRow.tsx";
import styles from "./Gallery.module.css";
import { Section } from "./Section.tsx";
import { samplePhoto } from "./samplePictures.ts";

async function askToDelete(): Promise<void> {
  const isSure = await confirmDialog({
    title: "Delete this chat?",
    message: "The messages disappear for you. This can't be undone.",
    confirmText: "chatDelete",
    destructive: true,
  });
  showToast(isSure ? "Deleted" : "Kept");
}

async function chooseFromSheet(): Promise<void> {
  const choices = ["Take a photo", "Record a video", "Choose a file"];
  const choice = await showAdaptiveSheet<string>((close) => (
    <div style={{ padding: "12px 0 20px" }}>
      {choices.map((title, index) => (
        <div key={title}>
          {index > 0 && <InsetDivider />}
          <SettingsRow title={title} chevron={false} onTap={() => close(title)} />
        </div>
      ))}
    </div>
  ));
  if (choice) showToast(choice);
}

async function openMenu(): Promise<void> {
  const choice = await showPopupMenu(document.activeElement!, [
    { value: "Pinned", label: "Pin", icon: "pin" },
    { value: "Muted", label: "Mute", icon: "bellOff", isSelected: true },
    { value: "Deleted", label: "chatDelete", icon: "trash", isDestructive: true },
    { value: "Archived", label: "Archive", icon: "archive", isDisabled: true },
  ]);
  if (choice) showToast(choice);
}

function openPicture(): void {
  void showAdaptiveMediaRoute(
    () => (
      <div className={styles.column}>
        <NavHeader title="Photo" />
        <TDImage
          image={samplePhoto(1003)}
          fit="contain"
          label="A landscape"
          style={{ flex: 1, minHeight: 0 }}
        />
      </div>
    ),
    "Photo",
  );
}

export function OverlaySamples() {
  return (
    <Section title="Over everything">
      <div className={styles.row}>
        <Button onTap={() => showToast("Saved to your photos")}>Toast</Button>
        <Button onTap={() => void confirmDialog({ title: "Apply theme pack?" })}>Question</Button>
        <Button onTap={() => void askToDelete()}>Danger</Button>
        <Button onTap={() => setTimeout(askToDelete, 800)}>Late danger</Button>
        <Button onTap={() => void chooseFromSheet()}>Sheet</Button>
        <Button onTap={() => void openMenu()}>Menu</Button>
        <Button onTap={openPicture}>Picture</Button>
      </div>
    </Section>
  );
}
