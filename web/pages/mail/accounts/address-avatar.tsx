import { parseAddress, partyLabel } from '#contract/mail/addresses.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { avatarUrlFor, mailboxName } from './profiles.ts';

/** For a From or To header. Only a saved profile picture is shown, never one fetched for the domain. */
export function PartyAvatar({ party }: { party: string | undefined }) {
  return <Avatar name={partyLabel(party)} src={avatarUrlFor(parseAddress(party).email)} />;
}

export function MailboxAvatar({ address, size }: { address: string; size?: 'small' | 'large' }) {
  return <Avatar name={mailboxName(address)} src={avatarUrlFor(address)} size={size} />;
}
