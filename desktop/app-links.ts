export const APP_LINK_SCHEME = 'vexla-business';

/** Links from the operating system wait here until a page is ready to hear them. */
export function createLinkInbox(deliver: (link: string) => void) {
  const waiting: string[] = [];
  let isOpen = false;

  function deliverWaiting(): void {
    if (isOpen) for (const link of waiting.splice(0)) deliver(link);
  }

  return {
    receive(startArguments: string[]): void {
      waiting.push(...startArguments.filter((argument) => argument.toLowerCase().startsWith(`${APP_LINK_SCHEME}://`)));
      deliverWaiting();
    },
    open(): void {
      isOpen = true;
      deliverWaiting();
    },
  };
}
