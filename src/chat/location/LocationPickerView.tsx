import { useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { currentPosition } from "./currentPosition.ts";
import { LocationPickerState } from "./LocationPickerState.ts";
import styles from "./LocationPickerView.module.css";
import { MapArea } from "./MapArea.tsx";
import { type MapPoint, pinSize } from "./TileMap.tsx";

/** The user needn't wait longer for a machine that doesn't know where it is. */
const patienceMs = 5_000;

/** In degrees: a few metres. */
const nearby = 5e-5;

const isElsewhere = (point: MapPoint, from: MapPoint) =>
  Math.abs(point.latitude - from.latitude) > nearby || Math.abs(point.longitude - from.longitude) > nearby;

/** Lets the user choose a point: the one under the pin, below which the map moves. */
export function LocationPickerView(input: Pages["locationPicker"]["input"]) {
  const { center, findsUser = false, isSecret = false, kept } = input;
  const { l10n } = useL10n();
  const { platform } = useModels();
  /** Nobody chose the one that the map begins at. */
  const {
    value: chosen,
    change,
    finish,
  } = useUnfinished<MapPoint | undefined>({ initial: undefined, kept, question: "discardChangesQuestion" });
  const [state] = useState(() => new LocationPickerState(chosen ?? center, isSecret ? undefined : platform));
  const [start, setStart] = useState(state.center);
  const [mayFind] = useState(findsUser && !chosen);
  const [isSearching, setSearching] = useState(mayFind);
  useEffect(() => {
    const timer = setTimeout(() => setSearching(false), patienceMs);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    void state.findAddress();
    return () => state.dispose();
  }, [state]);
  const jump = (point: MapPoint) => {
    setStart(point);
    state.jump(point);
  };
  return (
    <div className={page.page}>
      <NavHeader
        title="composerLocation"
        trailing={
          <Pressable className={styles.send} disabled={isSearching} onTap={() => finish(state.center)}>
            {l10n("composerSend")}
          </Pressable>
        }
      />
      <MapArea
        center={start}
        label={l10n("locationPickerDragMapToChoose")}
        onMove={(to) => {
          setSearching(false);
          state.move(to);
          // To zoom in and out is no choice.
          if (chosen || isElsewhere(to, start)) change(to);
        }}
      >
        <AppIcon icon="mapPinSolid" size={pinSize} color="var(--brand-fill)" className={styles.pin} />
        <MyLocationButton
          state={state}
          isAskedAtOnce={mayFind}
          onFound={jump}
          onEnd={() => setSearching(false)}
        />
      </MapArea>
      <div className={styles.bar} aria-live="polite">
        <AppIcon icon="mapPinSolid" size={18} color="var(--brand)" />
        <Address state={state} />
      </div>
    </div>
  );
}

function Address({ state }: { state: LocationPickerState }) {
  const { l10n } = useL10n();
  const shown = useSelector(state, ({ address, isLoading, hasFailed }) => {
    if (address) return address;
    if (isLoading) return l10n("locationDetailFetchingLocation");
    return l10n(hasFailed ? "locationPickerNoAddress" : "locationPickerDragMapToChoose");
  });
  return (
    <span dir="auto" className={classNames(text.callout, text.twoLines)}>
      {shown}
    </span>
  );
}

interface MyLocationButtonProps {
  state: LocationPickerState;
  isAskedAtOnce: boolean;
  onFound: (point: MapPoint) => void;
  onEnd: () => void;
}

function MyLocationButton({ state, isAskedAtOnce, onFound, onEnd }: MyLocationButtonProps) {
  const { l10n } = useL10n();
  const [isBusy, setIsBusy] = useState(false);
  const isAsking = useRef(false);
  const find = async (isWished: boolean) => {
    if (isAsking.current) return;
    isAsking.current = true;
    setIsBusy(true);
    const before = state.center;
    try {
      const point = await currentPosition();
      // Who has moved the map meanwhile looks for another location.
      if (state.center === before) onFound(point);
    } catch (error) {
      const isRefused =
        error instanceof GeolocationPositionError &&
        error.code === GeolocationPositionError.PERMISSION_DENIED;
      if (isWished && !state.isDisposed)
        showToast(isRefused ? "locationPickerNotAllowed" : "locationPickerNoPosition");
    }
    isAsking.current = false;
    setIsBusy(false);
    onEnd();
  };
  useEffect(() => {
    if (isAskedAtOnce) void find(false);
  }, [isAskedAtOnce]);
  return (
    <Pressable
      className={styles.mine}
      label={l10n("locationPickerMyLocation")}
      tooltip={l10n("locationPickerMyLocation")}
      aria-busy={isBusy}
      onTap={() => void find(true)}
    >
      {isBusy ? <ProgressRing /> : <AppIcon icon="mapPinSolid" size={20} color="var(--brand)" />}
    </Pressable>
  );
}
