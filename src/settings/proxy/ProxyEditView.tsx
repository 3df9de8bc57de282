/*
 * Shows the form that adds, changes or deletes one proxy. The typed values live as plain strings
 * in a draft kept by useUnfinished, and each render runs them through parseProxy, whose result, a
 * config or null, decides whether saving is possible. The same parser, given one typed field among
 * known good ones, tells which field is at fault. Saving and deleting share one helper that marks
 * the page busy, waits for the work and finishes the draft only on success.
 */
import { useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { plainDigits } from "../../base/plainDigits.ts";
import { Reader } from "../../base/Reader.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsDangerCard } from "../../components/settings/SettingsDangerCard.tsx";
import { SettingsFieldRow } from "../../components/settings/SettingsFieldRow.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { usePageState } from "../../navigation/usePage.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import { ProxyConfig, type ProxyKind, proxyKindNames } from "../../tdlib/connection/ProxyConfig.ts";
import { parseProxy } from "../../tdlib/connection/parseProxy.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";
import text from "../../theme/text.module.css";
import styles from "./ProxyEditView.module.css";

interface ProxyFields {
  readonly kind: ProxyKind;
  readonly server: string;
  readonly port: string;
  readonly username: string;
  readonly password: string;
  readonly secret: string;
}

/**
 * Renamed because `text` is already the style module in this file.
 */
const { text: textReader } = Reader;
/**
 * Gives a kept draft its shape when it is read back. The kinds are spelled out here, so a new
 * ProxyKind needs an entry in this list as well as in accessFields.
 */
const readFields = Reader.fields<ProxyFields>({
  kind: Reader.oneOf("socks5", "http", "mtproto"),
  server: textReader,
  port: textReader,
  username: textReader,
  password: textReader,
  secret: textReader,
});

/** Each proxy has its own form, and so has the next one. */
const unfinishedProxy = Unfinished.kind("proxy", readFields);

/**
 * A port of 0 becomes an empty string, so the input shows its placeholder instead of a zero; 443
 * becomes "443".
 */
function fieldsOf({ kind, server, port, username, password, secret }: ProxyConfig): ProxyFields {
  return { kind, server, port: port > 0 ? String(port) : "", username, password, secret };
}

interface Field {
  /**
   * The kind is picked with radio buttons, so what remains are the text inputs.
   */
  readonly name: Exclude<keyof ProxyFields, "kind">;
  readonly label: string;
  readonly hint?: string;
  /**
   * Shown under the input. A field without it can still be marked invalid, but gets no message.
   */
  readonly fault?: TextKey;
}

const addressFields: readonly Field[] = [
  { name: "server", label: "proxyServer", hint: "proxyHostOrIp", fault: "proxyServerWrong" },
  { name: "port", label: "proxyPort", hint: "1080", fault: "proxyPortWrong" },
];

/**
 * The inputs that follow server and port, by kind. Values of inputs that a kind doesn't list stay
 * in the draft, so a typed secret is back when the user returns to "mtproto".
 */
const accessFields: Readonly<Record<ProxyKind, readonly Field[]>> = {
  socks5: [
    { name: "username", label: "editProfileUsername", hint: "proxyOptional" },
    { name: "password", label: "proxyPassword", hint: "proxyOptional" },
  ],
  http: [
    { name: "username", label: "editProfileUsername", hint: "proxyOptional" },
    { name: "password", label: "proxyPassword", hint: "proxyOptional" },
  ],
  mtproto: [{ name: "secret", label: "proxySecret", fault: "proxySecretWrong" }],
};

/** With this everywhere else, it depends on one field alone whether they make a proxy. */
const faultless = { server: "proxy", port: "1", username: "", password: "", secret: "0".repeat(32) };

/**
 * With "abc" typed as the port, parseProxy gets the server "proxy", the port "abc" and the chosen
 * kind, so null can only be the port's doing. The kind is the real one because it decides which
 * fields matter.
 */
const isWrong = ({ kind, ...fields }: ProxyFields, name: Field["name"]) =>
  parseProxy({ ...faultless, kind, [name]: fields[name] }) === null;

/** The form for a new proxy, or for one of the list. */
export function ProxyEditView({ proxy: edited }: Pages["proxyEdit"]["input"]) {
  const { l10n } = useL10n();
  const { proxies } = useModels();
  const { td } = useAccount();
  const [isSaving, setSaving] = usePageState("isSaving", false);
  const {
    value: fields,
    change,
    finish,
  } = useUnfinished({
    initial: fieldsOf(edited ?? new ProxyConfig()),
    kept: unfinishedProxy(td, edited ? `${edited.server}:${edited.port}` : "new"),
    isBusy: isSaving,
  });
  // Builds on the fields of the current render. Two calls in one event would both start from the
  // same record and the second would undo the first, so whatever changes together belongs in one
  // call.
  const set = (part: Partial<ProxyFields>) => change({ ...fields, ...part });
  const proxy = parseProxy(fields);
  // The order matters: save looks through this list and stops at the first fault, so server and
  // port come before the access fields.
  const allFields = [...addressFields, ...accessFields[fields.kind]];
  // The work has already begun when it gets here, so a caller must check isSaving before it
  // creates the promise.
  const finishWith = async (work: Promise<void>) => {
    setSaving(true);
    try {
      await work;
      // Skipped when the work fails, so the draft outlives the error and the user can try again.
      finish();
    } catch (error) {
      showFailure(error, edited ? "proxyEditFailed" : "proxyAddFailed");
    } finally {
      setSaving(false);
    }
  };
  // The inputs on screen by field name, for save to focus. React hands null to the ref of an input
  // that goes away with a change of kind, hence the optional call there.
  const inputs = useRef<Partial<Record<Field["name"], HTMLInputElement | null>>>({});
  /** A new proxy is turned on at once; a changed one stays as it was, on or off. */
  const save = () => {
    const wrong = allFields.find(({ name }) => isWrong(fields, name));
    if (wrong) inputs.current[wrong.name]?.focus();
    // The header button is disabled without a valid proxy, but submitting from any input lands
    // here too, so both conditions are checked again.
    if (proxy && !isSaving) void finishWith(edited ? proxies.replace(edited, proxy) : proxies.use(proxy));
  };
  const askToDelete = async () => {
    const isSure = await confirmDialog({
      title: "proxyDeleteProxy",
      message: `${fields.server}:${fields.port}`,
      confirmText: "chatDelete",
      destructive: true,
    });
    // Removes the proxy as it was when the form opened, whatever has been typed since.
    if (isSure && edited) await finishWith(proxies.remove(edited));
  };
  // Nobody is told of a fault while they still type.
  const [left, setLeft] = useState<readonly Field["name"][]>([]);
  // A name stays in `left` for good, so after the first blur the mark follows each keystroke. An
  // empty input isn't marked here.
  const isFaultShown = (name: Field["name"]) =>
    left.includes(name) && fields[name].trim() !== "" && isWrong(fields, name);
  // Keyed by name, so the username and password inputs stay the same elements when the kind
  // changes between "socks5" and "http".
  const renderFields = (list: readonly Field[]) =>
    list.map(({ name, label, hint, fault }, index) => (
      <div key={name}>
        {index > 0 && <InsetDivider />}
        <SettingsFieldRow
          label={label}
          ref={(input) => {
            inputs.current[name] = input;
          }}
          placeholder={hint}
          inputMode={name === "port" ? "numeric" : undefined}
          type={name === "password" ? "password" : "text"}
          autoComplete={name === "password" ? "new-password" : "off"}
          value={fields[name]}
          onChange={(value) => set({ [name]: name === "port" ? plainDigits(value) : value })}
          onBlur={() => setLeft([...left, name])}
          onSubmit={save}
          aria-invalid={isFaultShown(name)}
        />
        <div aria-live="polite">
          {fault && isFaultShown(name) && (
            <p className={classNames(styles.fault, text.footnote)}>{l10n(fault)}</p>
          )}
        </div>
      </div>
    ));

  return (
    <SettingsPage
      title={edited ? "proxyEditProxy" : "proxyAddProxy"}
      trailing={
        <HeaderAction
          label="accentColorPickerSave"
          disabled={proxy === null}
          isBusy={isSaving}
          onTap={save}
        />
      }
    >
      <SettingsCard>
        <Choices className={styles.kinds} role="radiogroup" aria-label={l10n("proxyTitle")}>
          {(Object.keys(proxyKindNames) as ProxyKind[]).map((kind) => (
            <Pressable
              key={kind}
              className={classNames(styles.kind, text.callout)}
              role="radio"
              aria-checked={kind === fields.kind}
              onTap={() => set({ kind })}
            >
              {proxyKindNames[kind]}
            </Pressable>
          ))}
        </Choices>
      </SettingsCard>
      <SettingsCard>{renderFields(addressFields)}</SettingsCard>
      <SettingsCard>{renderFields(accessFields[fields.kind])}</SettingsCard>
      {edited && (
        <SettingsDangerCard label="proxyDeleteProxy" disabled={isSaving} onTap={() => void askToDelete()} />
      )}
    </SettingsPage>
  );
}
