import { effect, signal } from '@preact/signals';
import { phonePlugins } from '#core/surface/surface.ts';
import { closeTopOverlay } from '#ui/overlay/overlay-stack.ts';
import { askShell, pluginAppears } from '../shell/mail-shell.ts';
import { canGoBack, goBackNav } from './navigation.ts';
import { hasOpenSheet } from './sheets.ts';
import { fanOpen, navOpen, searchOpen } from './view-state.ts';

const LAYERS = [fanOpen, navOpen, searchOpen];

const hasStepToUndo = () => hasOpenSheet() || LAYERS.some((layer) => layer.value) || canGoBack();

/** Closes what lies on top, or undoes one step. False when nothing is left. */
function consumeBack(): boolean {
  if (closeTopOverlay()) return true;
  const layer = LAYERS.find(({ value }) => value);
  if (layer) layer.value = false;
  else if (canGoBack()) goBackNav();
  else return false;
  return true;
}

/** The browser's history holds one entry of ours while there is a step to undo, so that its Back comes here. */
function followBrowserBack(): void {
  const entry = signal<'none' | 'held' | 'leaving'>('none');
  effect(() => {
    const isWanted = hasStepToUndo();
    if (isWanted && entry.value === 'none') {
      history.pushState(null, '');
      entry.value = 'held';
    } else if (!isWanted && entry.value === 'held') {
      entry.value = 'leaving';
      history.back();
    }
  });
  addEventListener('popstate', () => {
    const wasPressed = entry.peek() === 'held';
    // Kept from the effect until the step is undone.
    entry.value = 'leaving';
    if (wasPressed) consumeBack();
    entry.value = 'none';
  });
}

/** A shell's back button. At `none` the shell puts the app away. */
function handleHardwareBack({ canGoBack: hasHistory = false } = {}): 'consumed' | 'none' {
  if (consumeBack()) return 'consumed';
  if (!hasHistory) return 'none';
  history.back();
  return 'consumed';
}

async function followPhoneBack(): Promise<void> {
  if (!(await pluginAppears(() => phonePlugins().App))) return;
  const { App: app } = phonePlugins();
  app?.addListener?.('backButton', (press) => {
    if (handleHardwareBack(press) === 'none') void askShell(() => app.minimizeApp?.() ?? app.exitApp?.());
  });
}

export function armBack(): void {
  // The page scrolls by its own steps, which the history's entries do not mirror.
  history.scrollRestoration = 'manual';
  followBrowserBack();
  void askShell(followPhoneBack);
  Object.assign(globalThis, { __vexlaMailHardwareBack: () => handleHardwareBack() });
}
