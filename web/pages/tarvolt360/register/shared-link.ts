/** A page's whole address, for someone outside. The desktop shell's own pages are found on its server. */
export const sharedLink = (address: string) =>
  new URL(address, globalThis.VexlaHostRuntime?.serverUrl || location.origin).href;
