/*
 * Draws one mailbox as a list row, with its picture, name, address, state badges and whatever
 * buttons the caller passes in. The search filter, labels and icon buttons that go with such lists
 * are here as well. State is read from the account data while rendering, so callers hand over
 * little more than the address.
 */
import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { localPartOf, mailboxKey } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Item } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { connectAction, defaultAction } from './mailbox-actions.ts';
import { externalAccountFor, isDefaultMailbox, isDisconnectedMailbox } from './mailboxes.ts';
import { PictureEditor } from './picture-editor.tsx';
import { mailboxName, senderNameFor } from './profiles.ts';
import { isImapConnected } from './seats.ts';
import './mailbox-row.css';

/**
 * Takes the query first, so the result can be passed straight to a filter. The line break between
 * address and name keeps a query from matching across the two. An empty key is contained in every
 * text, so it matches all addresses.
 */
export const matchesQuery = (query: string) => (address: string) =>
  `${address}\n${senderNameFor(address)}`.toLowerCase().includes(mailboxKey(query));

export const searchAccountsLabel = () => lang('Search accounts', 'Tafuta akaunti');
export const disconnectedLabel = () => lang('Disconnected', 'Limetenganishwa');

export function NoMatchingAccounts() {
  return <EmptyState compact title={lang('No account matches', 'Hakuna akaunti inayolingana')} />;
}

/** A long address wraps at its at sign. */
function AddressText({ address }: { address: string }) {
  const localPart = localPartOf(address);
  return (
    <span class="mailbox-detail">
      {localPart}
      <wbr />
      {address.slice(localPart.length)}
    </span>
  );
}

function SeatBadges({ address }: { address: string }) {
  // A disconnected mailbox does not also get the warning that it is not connected, since it was
  // put aside on purpose. The other badges can appear together.
  const isDisconnected = isDisconnectedMailbox(address);
  return (
    <>
      {isDefaultMailbox(address) && <Badge tone="success">{lang('Default', 'Chaguo-msingi')}</Badge>}
      {externalAccountFor(address) && <Badge tone="info">{lang('Outside account', 'Akaunti ya nje')}</Badge>}
      {isDisconnected && <Badge>{disconnectedLabel()}</Badge>}
      {!isDisconnected && !isImapConnected(address) && (
        <Badge tone="warning">{lang('Not connected', 'Halijaunganishwa')}</Badge>
      )}
    </>
  );
}

export function ActionIcon({
  action,
  ...look
}: {
  /**
   * Only these three parts are needed, so a menu action fits as well. Whatever run returns is
   * ignored.
   */
  action: { icon: LucideIcon; label: string; run: () => unknown };
  class?: string | undefined;
}) {
  return <IconButton {...look} icon={action.icon} label={action.label} onClick={action.run} />;
}

/**
 * Leaves out the default button for a disconnected mailbox, as the full menu does, because such a
 * mailbox is not opened.
 */
export function QuickActions({ address }: { address: string }) {
  return (
    <>
      {!isDisconnectedMailbox(address) && (
        <ActionIcon
          action={defaultAction(address)}
          class={isDefaultMailbox(address) ? 'is-default-mailbox' : undefined}
        />
      )}
      <ActionIcon action={connectAction(address)} />
    </>
  );
}

interface MailboxRowProps {
  address: string;
  /**
   * May be undefined but must be named, so each caller states whether the row can be clicked.
   */
  onClick: (() => unknown) | undefined;
  selected?: boolean;
  note?: string | undefined;
  /** The row's buttons. */
  children: ComponentChildren;
}

/** One address, as the switcher, the accounts page and the settings list it. */
export function MailboxRow({ address, note, children, ...item }: MailboxRowProps) {
  const detail = (
    <Row gap="tight" class="mailbox-detail">
      <AddressText address={address} />
      {note && <span>({note})</span>}
      <SeatBadges address={address} />
    </Row>
  );
  // The remaining props, onClick and selected, pass through to the item unchanged.
  return (
    <Item
      {...item}
      leading={<PictureEditor address={address} />}
      title={mailboxName(address)}
      detail={detail}
      trailing={children}
    />
  );
}
