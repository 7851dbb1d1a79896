/*
 * Creates the state behind one opening of the handover dialog. All parts share the `facts` signal:
 * the panel and portal logins, the links and the form fields write to it, and the messages read
 * it. The first service is picked right away, while the links that need a request are filled in
 * later, so the dialog can show before they arrive.
 */
import { signal } from '@preact/signals';
import type { HostingService } from '#contract/hosting/records.ts';
import { INSTALLER_FILES, MIRROR_PATH, mirrorAddress, type MirrorManifest } from '#contract/releases/installers.ts';
import { lang } from '#core/language.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { fieldsOf } from '#ui/form/field.ts';
import { connectionStatus } from '../frame/connector.ts';
import { isLive, serviceIdOf } from '../frame/rules.ts';
import type { EditedMessage, Handover } from './messages.ts';
import { createPanelLogin, factsOf, fillIn } from './panel-login.ts';
import { createPortalLogin } from './portal-login.ts';

export interface HandoverClient {
  clientId: string;
  email?: string;
  services: HostingService[];
}

export type MessageKind = 'hosting' | 'mail' | 'apps';

/**
 * Called first without a manifest, which gives links with no checksum, and again once the manifest
 * has arrived with the checksums of the files.
 */
function appLinks(manifest?: MirrorManifest) {
  const linkOf = (file = '') => publicOrigin() + mirrorAddress(file, manifest?.files?.[file]?.sha256);
  return { androidUrl: linkOf(INSTALLER_FILES['mail-android']), windowsUrl: linkOf(INSTALLER_FILES['mail-win']) };
}

/** One for each opening, so that no reply can reach another client's message. */
export function createHandover({ clientId, email = '', services }: HandoverClient) {
  const facts = signal<Handover>({
    ...factsOf({}),
    ...appLinks(),
    portalUrl: '',
    portalUser: email,
    portalPassword: '',
    mailLoginUrl: `${publicOrigin()}/mail/`,
  });
  const edited = signal<Partial<Record<MessageKind, EditedMessage>>>({});
  const panel = createPanelLogin(services, facts);

  // Replaces the edits of every kind, because their text speaks of the service picked before.
  function pick(serviceId: string) {
    panel.pick(serviceId);
    edited.value = {};
  }

  async function fillLinks() {
    // Held from before the wait, so that `fillIn` gets the facts as they stood then and not only
    // as they stand when the status arrives.
    const before = facts.value;
    const status = await connectionStatus.load();
    const baseUrl = status.ok && status.data.connection?.baseUrl;
    // One closing slash is taken off the base address, so that the joined path does not start with
    // two.
    if (baseUrl) fillIn(facts, before, { portalUrl: `${baseUrl.replace(/\/$/, '')}/clientarea.php` });
    const manifest: MirrorManifest | undefined = await fetch(`${MIRROR_PATH}manifest.json`, {
      cache: 'no-cache',
      credentials: 'omit',
    })
      .then((reply) => reply.json())
      .catch(() => undefined);
    // Spreads the facts as they are now, not `before`, or anything typed during the download would
    // be lost. A failed download leaves `manifest` undefined and the first links in place.
    if (manifest?.files) facts.value = { ...facts.value, ...appLinks(manifest) };
  }

  // The login of an ended service opens nothing.
  pick(serviceIdOf(services.find(isLive) ?? services[0] ?? {}));
  // Not awaited: the dialog opens with what is known.
  void fillLinks();
  const portal = createPortalLogin(clientId, facts);

  /** The logins whose password the message holds though it was neither fetched nor set, as one that was only suggested. */
  function unsetLogins(message: string): string[] {
    // A password is reported when it is filled in, differs from the one known to be in use and
    // occurs in the message. A suggested one that was never set is thus named, until it is set or
    // leaves the text.
    const { panelPassword, portalPassword } = facts.value;
    const isUnset = (password: string, known: string) =>
      password !== '' && password !== known && message.includes(password);
    return [
      isUnset(panelPassword, panel.panelPasswordInUse()) ? 'cPanel' : '',
      isUnset(portalPassword, portal.portalPasswordInUse()) ? lang('the client area', 'eneo la mteja') : '',
    ].filter(Boolean);
  }

  // The order matters: `pick` stands after `...panel` and so replaces the panel's own `pick`,
  // which would leave old edits standing.
  return {
    ...panel,
    ...portal,
    unsetLogins,
    services,
    facts,
    fields: fieldsOf(facts),
    edited,
    pick,
  };
}

export type HandoverState = ReturnType<typeof createHandover>;
