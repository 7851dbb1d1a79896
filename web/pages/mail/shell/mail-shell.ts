// What the page expects of Mail's own phone and desktop apps. An older app may lack any member.
import type { AlertTarget } from '#contract/mail/alert-target.ts';
import type { PushConfig } from '#contract/mail/messenger-requests.ts';
import type { Listening, PhonePlugins } from '#core/surface/phone-plugins.ts';
import { isPhoneShell, phonePlugins } from '#core/surface/surface.ts';
import { pause } from '#core/time/pause.ts';

/**
 * The pause between two looks for a plugin, in milliseconds.
 */
const LOOK_AGAIN_MS = 250;
/**
 * The last look follows the last pause, so 21 looks have 20 pauses between them: 20 × 250 ms is a
 * wait of about five seconds at most.
 */
const MOST_LOOKS = 21;

/**
 * What an app needs to watch the mailboxes without the page. stopDelivery sends the desktop app
 * the same shape with an empty token and no mailboxes.
 */
export interface Delivery {
  origin: string;
  token: string;
  mailboxes: string[];
}

/**
 * The apps may answer with the bare token or wrap it in an object, so a reader has to accept both,
 * and nothing at all.
 */
type KeptToken = string | { token?: string } | null | undefined;
type Notice = AlertTarget & { title: string; body: string };

/**
 * The members are declared as present, but mailPlugin hands this out as a Partial, so the compiler
 * makes callers check each one before the call.
 */
interface MailAlertsPlugin extends Listening<{ openMail: unknown }> {
  /**
   * For startDelivery, either `ready` or `running` being true means that push has taken over;
   * otherwise it tries startInboxWatch.
   */
  configurePush: (push: Delivery & PushConfig) => Promise<{ ready?: boolean; running?: boolean } | undefined>;
  startInboxWatch: (watch: Delivery & { active: boolean }) => Promise<{ running?: boolean } | undefined>;
  setInboxWatchActive: (state: { active: boolean }) => Promise<void>;
  stopInboxWatch: () => Promise<void>;
  clearPush: () => Promise<void>;
  clearInboxDelivery: () => Promise<void>;
  setSession: (session: { token: string }) => Promise<void>;
  getSession: () => Promise<KeptToken>;
  requestNotifications: () => Promise<{ state?: string } | undefined>;
  requestMicrophone: () => Promise<{ state?: string } | undefined>;
  openAppSettings: () => Promise<void>;
  showIncoming: (notice: Notice & { id: number }) => Promise<void>;
  /**
   * Typed as unknown because the shape varies; extraFromNotification in shell-notices.ts turns it
   * into a target.
   */
  consumeOpenTarget: () => Promise<unknown>;
  setUnreadCount: (badge: { count: number }) => Promise<void>;
}

interface ShellFile {
  base64: string;
  fileName: string;
  mimeType?: string;
}

export interface SaveAnswer {
  savePath?: string;
  uri?: string;
  canceled?: boolean;
  browser?: boolean;
}

interface MailFilesPlugin {
  save: (file: ShellFile) => Promise<SaveAnswer | undefined>;
  open: (file: ShellFile) => Promise<unknown>;
}

interface DesktopShell {
  /**
   * Borrowed from the phone's plugin, so that both apps keep one signature for files.
   */
  saveBytes: MailFilesPlugin['save'];
  openBytes: MailFilesPlugin['open'];
  setSession: (token: string) => Promise<void>;
  getSession: () => Promise<KeptToken>;
  watchInbox: (delivery: Delivery) => Promise<{ ok?: boolean } | undefined>;
  requestNotifyPermission: () => Promise<string>;
  getNotifyPermission: () => Promise<string>;
  showNotification: (notice: Notice & { tag: string; silent: false }) => Promise<{ ok?: boolean } | undefined>;
  playSound: (name: 'sent') => Promise<{ ok?: boolean } | undefined>;
  onNotificationOpen: (listener: (target: unknown) => void) => unknown;
  setUnreadCount: (count: number) => Promise<void>;
}

declare global {
  // Has to be `var`: a `let` or `const` here would not give `globalThis` a property of this type.
  var vexlaMailShell: Partial<DesktopShell> | undefined;
}

/** Empty outside the phone app. */
export function mailPlugin(): Partial<MailAlertsPlugin> {
  // The annotation adds Mail's own plugin as an optional member, since the shared type does not
  // list it.
  const plugins: PhonePlugins & { MailAlerts?: Partial<MailAlertsPlugin> } = phonePlugins();
  return plugins.MailAlerts ?? {};
}

export function filesPlugin(): Partial<MailFilesPlugin> {
  const plugins: PhonePlugins & { MailFiles?: Partial<MailFilesPlugin> } = phonePlugins();
  return plugins.MailFiles ?? {};
}

/** Empty outside the desktop app. */
export const desktopShell = () => globalThis.vexlaMailShell ?? {};

export function detectRuntime(): 'phone' | 'desktop' | 'web' {
  if (isPhoneShell()) return 'phone';
  return globalThis.vexlaMailShell ? 'desktop' : 'web';
}

export const isInShell = () => detectRuntime() !== 'web';

/** A call that fails answers nothing, like one that the app lacks: the page then carries on as in a browser. */
export async function askShell<Answer>(call: () => Answer | Promise<Answer>): Promise<Answer | undefined> {
  try {
    // The `await` matters: without it a rejected promise would leave this function before `catch`
    // could turn it into undefined. Passing a function also lets errors thrown at the call itself
    // be caught.
    return await call();
  } catch {
    return undefined;
  }
}

/** The phone's plugins may appear a few seconds after the page has started. */
export async function pluginAppears(isThere: () => unknown): Promise<boolean> {
  // Looks before it pauses, so a plugin that is already there costs no wait.
  for (let look = 1; look < MOST_LOOKS && !isThere(); look++) await pause(LOOK_AGAIN_MS);
  return Boolean(isThere());
}
