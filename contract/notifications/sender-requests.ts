/*
 * Types the calls for a tenant's SMS, email and domain senders by merging them into the shared
 * `Requests` map. Saving takes the input form of the credentials, so fields with a default may be
 * left out, while the reply describes the sender without its password. The tenant goes in the
 * query of a read or delete and in the body of a write, except for mail discovery, which takes
 * just an address.
 */
import type { OfTenant } from '../requests.ts';
import type {
  EmailCredentials,
  EmailSender,
  GatewayBalance,
  MailDiscovery,
  NotificationSettings,
  SendingDomain,
  SmsCredentials,
  SmsSender,
} from './senders.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /notification-settings': { query: OfTenant; reply: NotificationSettings };
    'PUT /notification-settings/sms': { body: OfTenant & SmsCredentials; reply: SmsSender };
    'DELETE /notification-settings/sms': { query: OfTenant };
    'GET /notification-settings/sms/balance': { query: OfTenant; reply: GatewayBalance };

    'PUT /notification-settings/email': { body: OfTenant & EmailCredentials; reply: EmailSender; own: true };
    'DELETE /notification-settings/email': { query: OfTenant };
    'POST /notification-settings/email/test': { body: OfTenant & { to: string }; own: true };
    'POST /notification-settings/email/discover': { body: { email: string }; reply: MailDiscovery };

    'GET /domain-auth': { query: OfTenant; reply: { domains?: SendingDomain[] } };
    'POST /domain-auth/setup': { body: OfTenant & { domain: string }; reply: SendingDomain };
    /** Has the server look for the published records. */
    'POST /domain-auth/validate': { body: OfTenant & { domain: string }; reply: SendingDomain; own: true };
    'DELETE /domain-auth/:domain': { query: OfTenant };
  }
}
