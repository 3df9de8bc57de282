import { createRoot } from "react-dom/client";
import { BubbleGallery } from "./BubbleGallery.tsx";
import { SampleChats } from "./SampleChats.ts";

// With `?hold` pictures wait for an event, to see how the page stands without them.
const isHeld = new URLSearchParams(location.search).has("hold");
const begin = new Promise((resolve) => addEventListener("pictures", resolve, { once: true }));
const samples = await SampleChats.open(isHeld ? begin : undefined);
createRoot(document.getElementById("root")!).render(<BubbleGallery samples={samples} />);
