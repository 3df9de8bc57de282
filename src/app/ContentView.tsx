import type { ComponentType } from "react";
import type { AuthStep } from "../auth/AuthStep.ts";
import { LoginView } from "../auth/login/LoginView.tsx";
import { useSelector } from "../base/useSelector.ts";
import { useModels } from "../models/useModels.ts";
import { CrossFade } from "./CrossFade.tsx";
import { MainTabView } from "./main/MainTabView.tsx";
import { SplashView } from "./SplashView.tsx";

function viewOf(step: AuthStep): ComponentType {
  if (step.kind === "initializing" || step.kind === "loggingOut") return SplashView;
  return step.kind === "ready" ? MainTabView : LoginView;
}

/** The program as a whole, as far as signing in has come. */
export function ContentView() {
  const View = useSelector(useModels().auth, (auth) => viewOf(auth.step));
  return (
    <CrossFade view={View}>
      <View />
    </CrossFade>
  );
}
