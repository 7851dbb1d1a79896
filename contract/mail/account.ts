export interface MailPrefs {
  /** The address that opens first; empty for none. */
  defaultMailbox?: string;
  lastMailbox?: string;
  lastServiceId?: number;
  disconnectedMailboxes?: string[];
}

/** The server's verdict on one address. */
export interface Seat {
  email?: string;
  emailAddress?: string;
  origin?: 'hosted' | 'external';
  /** `stowed` is disconnected by the person. */
  badge?: 'connected' | 'not_connected' | 'stowed';
  /** What an administrator may do with the saved password. */
  revealAction?: 'show' | 'hidden' | 'connect_or_reset';
  inboxAction?: 'open' | 'connect';
  serviceId?: number | null;
}

export interface HostedMailbox extends Seat {
  /** From servers that give no `badge`. */
  imapConnected?: boolean;
  /** 0 for no limit. */
  quotaMb?: number;
  usedBytes?: number;
}

export interface MailboxProfile {
  emailAddress?: string;
  email?: string;
  senderName?: string;
  /** Absent or null leaves the known picture alone. */
  avatarUrl?: string | null;
}

export interface MailServers {
  imapHost: string;
  imapPort: number;
  smtpHost: string;
  smtpPort: number;
}

export interface ExternalAccount extends MailServers {
  emailAddress: string;
  senderName?: string;
}

export interface MailAccount {
  user: { email: string; name?: string };
  /** Signed in with the hosting account's own address. */
  isAdmin?: boolean;
  hasHosting?: boolean;
  /** The first is the person's primary mailbox. */
  grants?: { emailAddress: string; whmcsServiceId?: number }[];
  externalAccounts?: ExternalAccount[];
  profiles?: MailboxProfile[];
  prefs?: MailPrefs;
  seats?: Seat[];
  connectedMailboxes?: string[];
}

export interface HostingService {
  id: number;
  domain?: string;
  domainname?: string;
  status?: string;
  name?: string;
  nextDueDate?: string;
}

export interface RegisteredDomain {
  domain: string;
  status?: string;
  expiryDate?: string;
}

export const LONGEST_SENDER_NAME = 80;
export const LONGEST_AVATAR_URL = 400_000;

/** The form in which addresses are compared. */
export const mailboxKey = (address: string | undefined) => (address ?? '').trim().toLowerCase();
export const sameMailbox = (one: string | undefined, other: string | undefined) =>
  mailboxKey(one) === mailboxKey(other);

export const localPartOf = (address: string) => address.split('@')[0] ?? '';
export const domainOf = (address: string) => /@([^@]*)$/.exec(mailboxKey(address))?.[1] ?? '';
