/*
 * Adds the mail account endpoints to the shared `Requests` interface, keyed by method and path,
 * with the body, query and reply of each. It holds types alone and leaves nothing at run time.
 * Sign-in by code runs from `otp/start` to `otp/verify`, while a password takes one call; both end
 * in the same `MailSignIn` reply.
 */
import type {
  HostedMailbox,
  HostingService,
  MailAccount,
  MailboxProfile,
  MailPrefs,
  MailServers,
  RegisteredDomain,
  Seat,
} from './account.ts';

export interface MailSignIn {
  token: string;
  /** `seeded`: the server has set a mailbox's password itself, and the person has not seen it. */
  firstInbox?: { outcome?: string; email?: string };
}

interface OfService {
  whmcsServiceId: number;
}

/**
 * The service key must be present even without a number: null is accepted, leaving it out is not.
 */
interface OfMailbox {
  email: string;
  whmcsServiceId: number | null;
}

/**
 * Shared by stowing and resuming. Both parts of the reply are optional, so a caller must cope with
 * getting neither.
 */
interface ConnectionChange {
  body: { email: string };
  reply: { prefs?: MailPrefs; seat?: Seat };
}

/**
 * The address travels in two parts here, `localPart` and `domain`, where the requests on an
 * existing mailbox send one `email`.
 */
interface NewMailbox {
  whmcsServiceId: number | null;
  localPart: string;
  domain: string;
  password: string;
  quotaMb: number;
  assignUserEmail?: string;
}

/**
 * Declaration merging: these keys join those that other modules declare, so a key repeated
 * elsewhere with a different type fails to compile.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'POST /mail/auth/identify': { body: { email: string }; reply: { kind?: string } };
    'POST /mail/auth/otp/start': {
      /**
       * `resend` is required, so a first request has to send false. The `challengeId` in the reply
       * must be kept, as `otp/verify` takes it back with the code.
       */
      body: { email: string; resend: boolean };
      reply: { challengeId: string; maskedDestination?: string };
    };
    'POST /mail/auth/otp/verify': { body: { challengeId: string; code: string }; reply: MailSignIn };
    'POST /mail/auth/password': { body: { email: string; password: string }; reply: MailSignIn };
    'POST /mail/auth/logout': { body: Record<string, never> };
    'GET /mail/me': { reply: MailAccount };
    'POST /mail/prefs': { body: MailPrefs; reply: { prefs?: MailPrefs } };

    'GET /mail/services': { reply: { services: HostingService[]; domains?: RegisteredDomain[] }; own: true };
    'POST /mail/panel/login': {
      body: OfService & { service: 'webmaild' | 'cpaneld' };
      reply: { redirectUrl?: string };
    };
    'POST /mail/sso': { body: Partial<OfService> & { destination: string }; reply: { redirectUrl?: string } };

    'GET /mail/mailboxes': { query: OfService; reply: { mailboxes?: HostedMailbox[] } };
    'GET /mail/mailboxes/domains': { query: OfService; reply: { domains?: string[] } };
    'POST /mail/mailboxes': { body: NewMailbox };
    'POST /mail/mailboxes/stow': ConnectionChange;
    'POST /mail/mailboxes/resume': ConnectionChange;
    'POST /mail/mailboxes/password': { body: OfMailbox & { password: string } };
    'POST /mail/mailboxes/password/verify': { body: OfMailbox & { password: string } };
    'POST /mail/mailboxes/password/reveal': { body: OfMailbox; reply: { outcome?: string; password?: string } };

    'GET /mail/mailbox-profiles': { query: { emails: string }; reply: { profiles?: MailboxProfile[] } };
    'POST /mail/mailbox-profiles': { body: { email: string; senderName: string }; reply: { profile?: MailboxProfile } };
    'POST /mail/mailbox-profiles/avatar': { body: { email: string; avatarUrl: string }; own: true };

    'POST /mail/external-accounts/detect': {
      /**
       * Detection may find just some of the hosts and ports. Adding the account takes all four, so
       * the gaps have to be filled in between.
       */
      body: { email: string };
      reply: { endpoints?: Partial<MailServers> & { email?: string } };
    };
    'POST /mail/external-accounts': { body: MailServers & { email: string; password: string; senderName: string } };
    'DELETE /mail/external-accounts': { query: { email: string } };
  }
}
