import { type ReadonlySignal, signal } from '@preact/signals';

// What the shell shows only once a module supplies it. Each slot is empty by default.

export interface SetupWizard {
  /** 0 to 100; undefined until the wizard has read the company's settings. */
  completionPct: ReadonlySignal<number | undefined>;
  open: () => unknown;
  refreshCompletion: () => unknown;
}

export const setupWizardSlot = signal<SetupWizard>();

/** Loads the AI assistant's code. The top bar shows the assistant's pill while this is filled. */
export const assistantSlot = signal<() => Promise<{ open: () => unknown }>>();

/** The manufacturing page's live mode, which names its tab on a phone. */
export const manufacturingModeSlot = signal<string>();
