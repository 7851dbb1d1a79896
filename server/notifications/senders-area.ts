/*
 * Lets a company connect, read, test and remove its own SMS and email accounts. Each PUT route
 * splits the body into a readable sender and a sealed secret, and merges both into the one
 * `ownSenders` value. The GET routes hand out only parts of the sender half, so no password
 * travels back. Connecting and removing leave an audit entry.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailCredentials, mailboxAddress, smsCredentials } from '#contract/notifications/senders.ts';
import { sendEmail } from '#server/email/send-email.ts';
import { discoverMailServers } from '#server/outside/name-service.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { maskedUsername, ownSenders, ownSmsSender } from './own-senders.ts';

/** Messages go to the outbox here, so no gateway is asked for a figure. */
const BALANCE = 'sandbox';

/**
 * `entityId` is the channel, 'sms' or 'email', not the id of a record. Changes to the local and to
 * the international account therefore both appear under 'sms'.
 */
function audit(context: TenantContext, entityId: string, action: string, summary: string): void {
  recordAudit(context, { entityType: 'sender', entityId, action, summary });
}

const smsRoutes = [
  serve('PUT /notification-settings/sms', { admin: true, body: smsCredentials }, (context) => {
    const { provider, username, password, senderName, international } = context.body;
    const local = ownSenders.read(context).sms?.sender.provider;
    // A second account must be Twilio beside a different local gateway. When the local account is
    // Twilio itself, `ownSmsSender` uses it for numbers abroad too, so a second one would not be
    // picked.
    if (international && (provider !== 'twilio' || !local || local === 'twilio')) {
      refuse(409, 'local_gateway_required', [
        'To use Twilio for other countries, set up a Tanzanian SMS gateway first.',
        'Ili kutumia Twilio kwa nchi nyingine, weka kwanza mtoa huduma wa SMS wa Tanzania.',
      ]);
    }
    // The readable half shows at most two letters of the user name: `juma` becomes `ju****`, and a
    // name of one letter becomes `****`.
    const sender = { provider, senderName, maskedUsername: maskedUsername(username) };
    // The masked name cannot be used to sign in, so the full one is sealed with the password as
    // JSON. The email account seals the bare password instead, so the two must be unsealed
    // differently.
    const account = { sender, sealed: context.secrets.seal(JSON.stringify({ username, password })) };
    // Making Twilio the local account clears the international one in the same merge, while a
    // change between other gateways keeps it.
    if (international) ownSenders.merge(context, { international: account });
    else ownSenders.merge(context, { sms: account, ...(provider === 'twilio' && { international: undefined }) });
    audit(context, 'sms', 'updated', 'SMS');
    return sender;
  }),

  serve('DELETE /notification-settings/sms', { admin: true }, (context) => {
    // The international account is allowed only beside a local one, so both go together.
    ownSenders.merge(context, { sms: undefined, international: undefined });
    audit(context, 'sms', 'deleted', 'SMS');
    return { ok: true };
  }),

  serve('GET /notification-settings/sms/balance', (context) => {
    const { sms, international } = ownSenders.read(context);
    if (!sms) return {};
    return {
      provider: sms.sender.provider,
      balance: BALANCE,
      twilio: international && { connected: true, balance: BALANCE },
    };
  }),
];

const emailRoutes = [
  serve('PUT /notification-settings/email', { admin: true, body: emailCredentials }, (context) => {
    // Whatever stands in the body beside the password is stored readable and returned, so another
    // secret field would have to be taken out here too.
    const { password, ...sender } = context.body;
    ownSenders.merge(context, { email: { sender, sealed: context.secrets.seal(password) } });
    audit(context, 'email', 'updated', 'Email');
    return sender;
  }),

  serve('DELETE /notification-settings/email', { admin: true }, (context) => {
    ownSenders.merge(context, { email: undefined });
    audit(context, 'email', 'deleted', 'Email');
    return { ok: true };
  }),

  serve(
    'POST /notification-settings/email/test',
    { admin: true, body: v.object({ to: mailboxAddress }) },
    (context) => {
      if (!ownSenders.read(context).email)
        refuse(409, 'email_not_connected', ['Connect a mailbox first.', 'Unganisha sanduku la barua kwanza.']);
      sendEmail(
        context,
        { toEmails: [context.body.to], subject: inBoth(['Vexla test email', 'Barua pepe ya majaribio ya Vexla']) },
        inBoth([
          'If you received this, your email settings work.',
          'Ukipokea hii, mipangilio yako ya barua pepe inafanya kazi.',
        ]),
      );
      return { ok: true };
    },
  ),

  serve(
    'POST /notification-settings/email/discover',
    { admin: true, body: v.object({ email: mailboxAddress }) },
    ({ body }) => discoverMailServers(body.email.toLowerCase().replace(/^.*@/, '')),
  ),
];

/**
 * `twilio.connected` is true for Twilio in either place, as the local account or as the
 * international one.
 */
export const sendersArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /notification-settings', (context) => ({
      sms: ownSmsSender(context, { abroad: false }),
      twilio: { connected: ownSmsSender(context, { abroad: true }) !== undefined },
      email: ownSenders.read(context).email?.sender,
    })),
    smsRoutes,
    emailRoutes,
  ],
});
