import { useSelector } from "../../../base/useSelector.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useNoticed } from "../../../components/pressable/useNoticed.ts";
import type { ReplyKeyboardMarkup } from "../../../records/MessageButton.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./bot.module.css";
import { useButtonPresses } from "./useButtonPresses.ts";

/** The answers that a bot offers in place of writing. */
export function ReplyKeyboard({ vm }: { vm: ChatViewModel }) {
  const rows = useSelector(vm, (model) => model.activeReplyKeyboard?.rows);
  return rows && <Keys vm={vm} rows={rows} />;
}

function Keys({ vm, rows }: { vm: ChatViewModel; rows: ReplyKeyboardMarkup["rows"] }) {
  const buttons = useButtonPresses(vm);
  const isNoticed = useNoticed(rows);
  return (
    <div className={styles.keyboard} inert={!isNoticed}>
      {rows.map((row, index) => (
        <div key={index} className={styles.row}>
          {row.map((button, column) => (
            <Pressable
              key={`${column} ${button.text}`}
              className={styles.key}
              onTap={() => void buttons.pressReply(button)}
            >
              <span dir="auto">{button.text}</span>
            </Pressable>
          ))}
        </div>
      ))}
    </div>
  );
}
