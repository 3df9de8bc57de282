import "../chat/screenPage.tsx";
import type { Handles } from "../chat/screenPage.tsx";
import { Others } from "./Others.ts";
import { turnWindow } from "./turnWindow.ts";

declare const handles: Handles;

// The conversations of `screenPage`, in one of which others do what a walk wants: `?with=Community Garden&topic=2&seed=7`.

const query = new URLSearchParams(location.search);
const topicId = Number(query.get("topic")) || undefined;
const others = new Others(handles.world, query.get("with")!, topicId, Number(query.get("seed")));
handles.client.subscribe().listen((update) => others.follow(update));
Object.assign(window, { others, turnWindow });
