import { useState } from "react";
import { debugLog } from "../base/debugLog.ts";
import { Button } from "../components/controls/Button.tsx";
import { ButtonRow } from "../components/controls/ButtonRow.tsx";
import { copyText } from "../components/copyText.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { ExplainedError } from "../l10n/ExplainedError.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { addToGallery } from "../media/images/saveImageToDevice.ts";
import { useModels } from "../models/useModels.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { deleteTemporary } from "../platform/deleteTemporary.ts";
import { buildSummarySharePng } from "./card/buildSummarySharePng.ts";
import { summaryCardContent, summaryFooter } from "./card/SummaryCardContent.ts";
import type { SummaryResult } from "./SummaryResult.ts";
import { writeSummaryPngTemp } from "./writeSummaryPngTemp.ts";

interface SummaryExitsProps {
  result: SummaryResult;
  /** Of the chat. */
  title: string;
  rangeLabel: string;
}

/** The ways in which a summary leaves its sheet. */
export function SummaryExits({ result, title, rangeLabel }: SummaryExitsProps) {
  const { l10n } = useL10n();
  const { theme, platform, sendToChosenChat } = useModels();
  const pages = useNavigator();
  const [isSaving, setSaving] = useState(false);
  const body = () => result.formatShareText(title, summaryFooter(), rangeLabel);

  const forward = () =>
    sendToChosenChat(
      {
        "@type": "inputMessageText",
        text: { "@type": "formattedText", text: body() },
        link_preview_options: { "@type": "linkPreviewOptions", is_disabled: true },
      },
      pages,
    );
  /** This platform has no way to hand a picture to other programs, so it goes to the user's pictures. */
  const savePicture = async () => {
    setSaving(true);
    try {
      const { bytes } = await buildSummarySharePng(summaryCardContent(result, title, rangeLabel), theme);
      const path = await writeSummaryPngTemp(
        bytes,
        ["zelk-summary", title.trim()].filter(Boolean).join("-"),
        platform.files,
      );
      const refusal = await addToGallery(path);
      await deleteTemporary(path);
      if (refusal) throw new ExplainedError(refusal);
      showToast("summaryShareImageSaved");
    } catch (error) {
      debugLog(`summary share: ${error}`);
      showFailure(error, "summaryShareImageFailed");
    }
    setSaving(false);
  };
  return (
    <ButtonRow>
      <Button onTap={() => void copyText(body(), "summaryCopied")}>{l10n("summaryCopy")}</Button>
      <Button onTap={() => void forward()}>{l10n("messageActionForward")}</Button>
      <Button kind="primary" busy={isSaving} onTap={() => void savePicture()}>
        {l10n("summaryShareImage")}
      </Button>
    </ButtonRow>
  );
}
