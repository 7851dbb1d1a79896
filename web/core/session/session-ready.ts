let settle: () => void;

/** Resolves once the page's session is in place, however late one asks. It never does on a public or a closed page. */
export const sessionReady = new Promise<void>((resolve) => {
  settle = resolve;
});

export function announceSessionReady(): void {
  settle();
  window.dispatchEvent(new Event('vexla-auth-ready'));
}
