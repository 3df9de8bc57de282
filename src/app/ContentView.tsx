import { type ComponentType, useEffect, useState } from "react";
import type { AuthStep } from "../auth/AuthStep.ts";
import { LoginView } from "../auth/login/LoginView.tsx";
import { useSelector } from "../base/useSelector.ts";
import { useIsDecoy } from "../models/useIsDecoy.ts";
import { useModels } from "../models/useModels.ts";
import { useMe } from "../people/usePeople.ts";
import { CrossFade } from "./CrossFade.tsx";
import { MainTabView } from "./main/MainTabView.tsx";
import { SplashView } from "./SplashView.tsx";

const patienceMs = 2000;

function viewOf(step: AuthStep): ComponentType {
  if (step.kind === "initializing" || step.kind === "loggingOut") return SplashView;
  return step.kind === "ready" ? MainTabView : LoginView;
}

/** The program as a whole, as far as signing in has come. */
export function ContentView() {
  const step = useSelector(useModels().auth, (auth) => viewOf(auth.step));
  // Nobody has to sign in to an empty account, and nothing of it has to load.
  const isDecoy = useIsDecoy();
  const reached = isDecoy ? MainTabView : step;
  const isKnown = useIsUserKnown(reached === MainTabView) || isDecoy;
  const View = reached === MainTabView && !isKnown ? SplashView : reached;
  return (
    <CrossFade view={View}>
      <View />
    </CrossFade>
  );
}

/** TDLib tells of its user a moment after the sign-in; nobody should see a stranger's name and picture until then. */
function useIsUserKnown(isSignedIn: boolean): boolean {
  const me = useMe();
  const [isOverdue, setOverdue] = useState(false);
  useEffect(() => {
    if (!isSignedIn) return;
    const timer = setTimeout(() => setOverdue(true), patienceMs);
    return () => clearTimeout(timer);
  }, [isSignedIn]);
  return me !== undefined || isOverdue;
}
