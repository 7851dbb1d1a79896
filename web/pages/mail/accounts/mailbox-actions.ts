/*
 * Builds the menu entries and buttons offered for a mailbox, and decides which of them fit its
 * present state. Labels and conditions are read when an action is built, so a list must be built
 * again after the state changes. The work itself is passed on to the connection functions and the
 * sheets. Outside accounts take their own path for passwords and have no hosting service.
 */
import { ExternalLink, Eye, KeyRound, Link, Pen, Signature, Star, Trash2, Unlink } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { onDemand } from '#shell/on-demand.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { present } from '#ui/present.ts';
import { goToMail } from '../frame/navigation.ts';
import { tab } from '../frame/view-state.ts';
import { isOrgAdmin, openSso } from '../services/hosting.ts';
import { removeExternalAccount, setMailboxDisconnected, toggleDefaultMailbox } from './connection.ts';
import { openExternalSheet } from './external-sheet.tsx';
import { externalAccountFor, isDefaultMailbox, isDisconnectedMailbox, serviceIdForMailbox } from './mailboxes.ts';
import { openPasswordSheet } from './password-sheet.tsx';
import { revealPassword, viewPasswordLabel } from './reveal-sheet.tsx';
import { isImapConnected, seatFor } from './seats.ts';
import { openSenderNameSheet, senderNameLabel } from './sender-name-sheet.tsx';

/** An outside account gives its password together with its servers. */
export const askForPassword = (email: string, mode: 'existing' | 'new' = 'existing') =>
  externalAccountFor(email) ? openExternalSheet(email) : openPasswordSheet({ email, mode });

export async function openInboxOf(address: string): Promise<void> {
  // A disconnected mailbox is connected again first. If that cannot be stored, the page stays
  // where it is, and setMailboxDisconnected has already shown the error.
  if (!isDisconnectedMailbox(address) || (await setMailboxDisconnected(address, false))) await goToMail(address);
}

/** On the Mail tab, a mailbox that has been given its password opens. */
async function connect(address: string): Promise<void> {
  // Only the password sheet answers true. For an outside account openExternalSheet answers nothing
  // and goes to the inbox by itself, so it is not opened twice. The tab is read after the sheet
  // has closed.
  if ((await askForPassword(address)) && tab.value === 'email') await goToMail(address);
}

/**
 * Offers one of three steps. The person's own disconnection is checked first, so such a mailbox
 * gets Reconnect even when its password is missing too. Only a mailbox that is neither
 * disconnected nor without a connection can be disconnected.
 */
export function connectAction(address: string) {
  if (isDisconnectedMailbox(address)) {
    return {
      icon: Link,
      label: lang('Reconnect', 'Unganisha tena'),
      run: () => setMailboxDisconnected(address, false),
    };
  }
  if (!isImapConnected(address)) {
    return { icon: Link, label: lang('Connect mailbox', 'Unganisha sanduku'), run: () => void connect(address) };
  }
  return { icon: Unlink, label: lang('Disconnect', 'Tenganisha'), run: () => setMailboxDisconnected(address, true) };
}

/**
 * The label names what the click will do, so it is the reverse of the present state.
 */
export const defaultAction = (address: string) => ({
  icon: Star,
  label: isDefaultMailbox(address)
    ? lang('Clear default', 'Ondoa chaguo-msingi')
    : lang('Open this one first', 'Fungua hili kwanza'),
  run: () => toggleDefaultMailbox(address),
});

export const removeAction = (address: string) => ({
  icon: Trash2,
  label: lang('Remove account', 'Ondoa akaunti'),
  danger: true,
  run: () => removeExternalAccount(address),
});

async function editSignature(address: string): Promise<void> {
  // The builder is loaded on first use, not with the page. If loading yields nothing, the click
  // has no further effect.
  const builder = await onDemand(import('../signatures/signature-builder.tsx'));
  void builder?.openSignatureBuilder(address);
}

export const signatureAction = (address: string) => ({
  icon: Signature,
  label: lang('Signature', 'Sahihi'),
  run: () => editSignature(address),
});

/** All that can be done to a mailbox, but for opening it. */
export function mailboxActions(address: string): Action[] {
  const isExternal = !!externalAccountFor(address);
  // Outside accounts get null, which also drops the webmail entry below.
  const serviceId = isExternal ? null : serviceIdForMailbox(address);
  // Needs an administrator, a hosted mailbox and a seat whose reveal action is one of these two. A
  // mailbox without a seat falls back to an empty string and fails the test.
  const mayReveal =
    isOrgAdmin() && !isExternal && ['show', 'connect_or_reset'].includes(seatFor(address)?.revealAction ?? '');
  // Entries whose condition fails are false here, and present leaves them out.
  return present<Action>([
    !isDisconnectedMailbox(address) && defaultAction(address),
    { icon: Pen, label: senderNameLabel(address), run: () => void openSenderNameSheet(address) },
    signatureAction(address),
    { icon: KeyRound, label: lang('Set password', 'Weka nenosiri'), run: () => void askForPassword(address, 'new') },
    mayReveal && { icon: Eye, label: viewPasswordLabel(), run: () => revealPassword(address) },
    !!serviceId && {
      icon: ExternalLink,
      label: lang('Open webmail', 'Fungua webmail'),
      run: () => openSso('webmail', serviceId),
    },
    { ...connectAction(address), startsGroup: true },
    isExternal && removeAction(address),
  ]);
}
