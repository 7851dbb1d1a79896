import { signal } from '@preact/signals';

interface InstallPromptEvent extends Event {
  prompt(): Promise<unknown>;
  userChoice: Promise<{ outcome?: 'accepted' | 'dismissed' } | undefined>;
}

declare global {
  interface WindowEventMap {
    beforeinstallprompt: InstallPromptEvent;
  }
}

/** The browser's offer to install, which can be used once. */
export const heldInstallPrompt = signal<InstallPromptEvent | undefined>(undefined);

/** The browser offers only once for a page, and early: call this as the page starts. */
export function holdInstallPrompt(): void {
  addEventListener('beforeinstallprompt', (offer) => {
    offer.preventDefault();
    heldInstallPrompt.value = offer;
  });
  addEventListener('appinstalled', () => (heldInstallPrompt.value = undefined));
}
