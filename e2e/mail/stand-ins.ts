import type { Page } from '@playwright/test';

type Call = [name: string, argument: unknown];

declare global {
  /** What the page has asked of the stand-in, in order. */
  var deviceCalls: Call[];
  /** The listeners that the page has given it, by event. */
  var deviceEvents: Record<string, ((data: unknown) => void)[]>;
}

export const callsOf = (page: Page, name: string) =>
  page.evaluate((wanted) => deviceCalls.filter(([called]) => called === wanted).map(([, argument]) => argument), name);

export const fire = (page: Page, name: string, data: unknown) =>
  page.evaluate((event) => deviceEvents[event.name]?.forEach((listener) => listener(event.data)), { name, data });

/** A browser that allows notifications, and notes each as a `Notification` call. */
export const playNotifications = (page: Page) =>
  page.addInitScript(() => {
    globalThis.deviceCalls = [];
    class Noted extends EventTarget {
      static permission = 'granted';
      constructor(title: string, { body }: NotificationOptions) {
        super();
        deviceCalls.push(['Notification', { title, body }]);
      }
    }
    Object.assign(globalThis, { Notification: Noted });
  });

/** One of Mail's apps. Each method answers what `answers` gives for its name. */
export const playShell = (page: Page, kind: 'phone' | 'desktop', answers: Record<string, unknown>) =>
  page.addInitScript(
    (shell) => {
      globalThis.deviceCalls = [];
      globalThis.deviceEvents = {};
      const addListener = (name: string, listener: () => void) => (deviceEvents[name] ??= []).push(listener);
      const methods = Object.entries(shell.answers).map(([name, answer]) => [
        name,
        async (argument: unknown) => {
          deviceCalls.push([name, argument]);
          return answer;
        },
      ]);
      const plugin = { ...Object.fromEntries(methods), addListener };
      if (shell.kind === 'desktop') {
        globalThis.vexlaMailShell = { ...plugin, onNotificationOpen: (open: () => void) => addListener('open', open) };
      } else {
        const plugins = { MailAlerts: plugin, App: plugin, VexlaAppUpdate: plugin };
        Object.assign(globalThis, { VexlaShellRuntime: { getPlatform: () => 'android', plugins } });
      }
    },
    { kind, answers },
  );
