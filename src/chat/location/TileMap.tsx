import "leaflet/dist/leaflet.css";
import { divIcon, type LatLngExpression, Map as LeafletMap, Marker } from "leaflet";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { useModels } from "../../models/useModels.ts";
import type { MessageLocation } from "../../records/MessageMedia.ts";
import { TileLayer } from "./TileLayer.ts";

interface TileMapProps {
  location: MessageLocation;
  className?: string;
  label: string;
  /** Called with true once there is something to see, with false when everything has failed. */
  onLoaded: (isShown: boolean) => void;
}

const pinSize = 38;

/** A map that can be moved and zoomed, around a place. */
export function TileMap({ location, className, label, onLoaded }: TileMapProps) {
  const { latitude, longitude } = location;
  const { http, settings } = useModels().platform;
  const holder = useRef<HTMLDivElement>(null);
  const [pin] = useState(() => document.createElement("div"));
  const report = useEffectEvent(onLoaded);
  useEffect(() => {
    const point: LatLngExpression = [latitude, longitude];
    const map = new LeafletMap(holder.current!, { zoomControl: false, attributionControl: false });
    const icon = divIcon({
      html: pin,
      className: "",
      iconSize: [pinSize, pinSize],
      iconAnchor: [pinSize / 2, pinSize],
    });
    const tiles = new TileLayer(settings.mapTileUrl, http);
    let isShown = false;
    tiles.on("tileload", () => {
      if (!isShown) report(true);
      isShown = true;
    });
    tiles.on("load", () => {
      if (!isShown) report(false);
    });
    new Marker(point, { icon, interactive: false, keyboard: false }).addTo(map);
    map.setView(point, 16, { animate: false });
    tiles.addTo(map);
    // A divider beside the page moves without a change of the window.
    const observer = new ResizeObserver(() => map.invalidateSize());
    observer.observe(holder.current!);
    return () => {
      observer.disconnect();
      map.remove();
    };
  }, [latitude, longitude, http, settings, pin]);
  return (
    <>
      <div ref={holder} className={className} role="application" aria-label={label} data-keeps-swipe />
      {createPortal(<AppIcon icon="mapPinSolid" size={pinSize} color="var(--brand)" />, pin)}
    </>
  );
}
