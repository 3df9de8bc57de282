import "leaflet/dist/leaflet.css";
import { divIcon, type LatLngLiteral, Map as LeafletMap, Marker } from "leaflet";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { watchSize } from "../../base/watchSize.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { useModels } from "../../models/useModels.ts";
import { TileLayer } from "./TileLayer.ts";

/** In degrees. */
export interface MapPoint {
  readonly latitude: number;
  readonly longitude: number;
}

interface TileMapProps {
  /** Another object brings the map there; what a pin marks only as long as its user hasn't moved the map elsewhere. */
  center: MapPoint;
  className?: string;
  label: string;
  /** Another number loads the pictures anew. */
  attempt: number;
  /** Called with true when there is something to see, with false when all that was to be loaded failed. */
  onLoaded: (isShown: boolean) => void;
  /** The user moved the map. Without this, a pin marks the location that it began with. */
  onMove?: (center: MapPoint) => void;
}

export const pinSize = 38;

/** A map that can be moved and zoomed. */
export function TileMap(props: TileMapProps) {
  const { center, className, label, attempt } = props;
  const { http, settings } = useModels().platform;
  const holder = useRef<HTMLDivElement>(null);
  const [pin] = useState(() => document.createElement("div"));
  const [parts, setParts] = useState<{ map: LeafletMap; tiles: TileLayer }>();
  const report = useEffectEvent(props.onLoaded);
  const tellMove = useEffectEvent((point: MapPoint) => props.onMove?.(point));
  const isMarked = props.onMove === undefined;
  const marked = useRef<{ readonly map: LeafletMap; readonly point: LatLngLiteral }>(undefined);

  useEffect(() => {
    const map = new LeafletMap(holder.current!, { zoomControl: false, attributionControl: false });
    const tiles = new TileLayer(settings.mapTileUrl, http);
    let hasTiles = false;
    tiles.on("loading", () => {
      hasTiles = false;
    });
    tiles.on("tileload", () => {
      if (!hasTiles) report(true);
      hasTiles = true;
    });
    tiles.on("load", () => {
      if (!hasTiles) report(false);
    });
    setParts({ map, tiles });
    // A divider beside the page moves without a change of the window.
    const sizes = watchSize(holder.current!, () => map.invalidateSize());
    return () => {
      sizes.dispose();
      map.remove();
      map.off();
      // A zoom that was under way still ends after this, and needs what it moves.
      Object.assign(map, { _mapPane: document.createElement("div") });
    };
  }, [http, settings]);

  useEffect(() => {
    if (!parts) return;
    const { map, tiles } = parts;
    const point = { lat: center.latitude, lng: center.longitude };
    const last = marked.current;
    const isFollowing = isMarked && last?.map === map;
    if (!isFollowing) map.setView(point, 16, { animate: false });
    else if (isInMiddle(map, last.point)) map.setView(point, map.getZoom(), { animate: false });
    marked.current = { map, point };
    tiles.addTo(map);
    const mark = new Marker(point, { icon: iconOf(pin), interactive: false, keyboard: false });
    if (isMarked) mark.addTo(map);
    const handleMove = () => {
      // Whoever goes round the world comes back to the same locations.
      const { lat, lng } = map.getCenter().wrap();
      tellMove({ latitude: lat, longitude: lng });
    };
    map.on("move", handleMove);
    return () => {
      map.off("move", handleMove);
      mark.remove();
    };
  }, [parts, center, pin, isMarked]);

  useEffect(() => {
    if (attempt > 0) parts?.tiles.redraw();
  }, [parts, attempt]);

  return (
    <>
      <div ref={holder} className={className} role="application" aria-label={label} data-keeps-swipe />
      {createPortal(<AppIcon icon="mapPinSolid" size={pinSize} color="var(--brand-fill)" />, pin)}
    </>
  );
}

/** But for what the map rounds. */
function isInMiddle(map: LeafletMap, point: LatLngLiteral): boolean {
  return map.latLngToContainerPoint(point).distanceTo(map.getSize().divideBy(2)) < 5;
}

function iconOf(pin: HTMLElement) {
  return divIcon({
    html: pin,
    className: "",
    iconSize: [pinSize, pinSize],
    iconAnchor: [pinSize / 2, pinSize],
  });
}
