import { oneLine } from "../../../base/oneLine.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useNoticed } from "../../../components/pressable/useNoticed.ts";
import type { ReplyKeyboardMarkup } from "../../../records/MessageButton.ts";
import type { Allowance } from "../../beginning/Allowance.ts";
import { useAllowance } from "../../beginning/useBeginning.ts";
import { ShowMore } from "../../bubbles/buttons/ShowMore.tsx";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./bot.module.css";
import { useButtonPresses } from "./useButtonPresses.ts";

/** The answers that a bot offers in place of writing. */
export function ReplyKeyboard({ vm }: { vm: ChatViewModel }) {
  const rows = useSelector(vm, (model) => model.activeReplyKeyboard?.rows);
  return rows && <Keys vm={vm} rows={rows} />;
}

type Rows = ReplyKeyboardMarkup["rows"];

const firstRows = (rows: Rows, allowance: Allowance) =>
  allowance.list(rows, 3, (row) => allowance.list(row, 5));

function Keys({ vm, rows }: { vm: ChatViewModel; rows: Rows }) {
  const { shown, showMore } = useAllowance(rows, firstRows);
  const buttons = useButtonPresses(vm);
  // Many bots send the same ones again and again.
  const isNoticed = useNoticed(rows.map((row) => row.map(({ text }) => text).join("\n")).join("\n\n"));
  return (
    <div className={styles.keyboard} inert={!isNoticed}>
      {shown.map((row, index) => (
        <div key={index} className={styles.row}>
          {row.map((button, column) => (
            <Pressable
              key={`${column} ${button.text}`}
              className={styles.key}
              onTap={() => void buttons.pressReply(button)}
            >
              <span dir="auto">{oneLine(button.text)}</span>
            </Pressable>
          ))}
        </div>
      ))}
      {showMore && <ShowMore onTap={showMore} />}
    </div>
  );
}
