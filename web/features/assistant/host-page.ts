// What the assistant is given by the page around it. This file is small, so a page may import it up front.
import { signal } from '@preact/signals';
import { actor } from '#core/session/session-store.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';

export interface PageSnapshot {
  currentModule: string;
  currentPath: string;
  actions: { actionKey: string; label: string; module: string }[];
  navs: { key: string; label: string; module: string; tab: string }[];
}

export interface PageBridge {
  getFrontendContextSnapshot(): PageSnapshot;
  /** Throws when the page has no such action. */
  executeFrontendAction(actionKey: string): unknown;
  navigateFrontend(target: { module?: string; tab?: string; action?: string }): { module: string; mode: string };
  moduleLabel(slug: string): string | undefined;
  isSidebarHidden(): boolean;
}

export const pageBridge = signal<PageBridge>();

/** The events product's own say on who may use the assistant on its pages. */
export const VexlaSolvaneAi = signal<{ canUse(): unknown }>();

export function getFrontendContextSnapshot(): PageSnapshot {
  const unknownPage = { currentModule: 'dashboard', currentPath: location.pathname, actions: [], navs: [] };
  return pageBridge.value?.getFrontendContextSnapshot() ?? unknownPage;
}

export const activeModule = () => getFrontendContextSnapshot().currentModule;

const MOVE_KEY = 'vexla-ai-move';
/** A move that takes longer was stopped, as by the question about unsaved changes. */
const MOVE_LASTS_MS = 60_000;

/** Notes the module to which the assistant takes this tab, so that its panel is open there too. */
export const noteMove = (module: string) => void writeForTab(MOVE_KEY, `${module} ${Date.now()}`);

export function wasMovedTo(module: string): boolean {
  const [target, startedAt] = (readForTab(MOVE_KEY) ?? '').split(' ');
  writeForTab(MOVE_KEY, null);
  return target === module && Date.now() - Number(startedAt) < MOVE_LASTS_MS;
}

/** Any member may ask, since each tool runs with that member's own rights. */
export function canAccessAiMode(): boolean {
  const gate = activeModule() === 'solvane' ? VexlaSolvaneAi.value : undefined;
  try {
    if (gate) return Boolean(gate.canUse());
  } catch {
    // The page cannot tell, so the general rule holds.
  }
  return Boolean(actor.value?.tenantId || actor.value?.userId);
}
