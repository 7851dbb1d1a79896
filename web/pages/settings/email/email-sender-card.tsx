/*
 * Presents the company's own notification mailbox as a card with a form, a test and a removal.
 * `SenderCard` drives these, and the code here supplies the email-specific parts: how to find the
 * sender in the settings, what to say and which endpoints to call.
 */
import { Mail } from 'lucide-preact';
import type { EmailSender } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import type { CardMessage } from '#features/connection-card.tsx';
import { SenderCard } from '#features/sender-card.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmailCredentialsForm } from './email-credentials-form.tsx';
import { explainEmailFailure } from './mail-rules.ts';

/**
 * Reports the outcome through `tell`, which puts a message on the card, and also hands the result
 * back to `askAndSend`.
 */
async function sendTestEmail(tell: (message: CardMessage) => void): Promise<void> {
  const failure = (failed: Failure) => explainEmailFailure(failureText(failed));
  // The signed-in user's address is offered as the recipient. `peek` reads it without subscribing
  // to later changes.
  await askAndSend({
    question: lang('Send a test email to:', 'Tuma barua pepe ya majaribio kwa:'),
    value: actor.peek()?.email,
    async request(to) {
      const result = await companyData.call('POST /notification-settings/email/test', { body: { to } });
      // Both outcomes are told, so a failed test replaces an earlier success message rather than
      // leaving it standing.
      tell(
        result.ok
          ? {
              tone: 'success',
              text: lang(`✓ Test email sent to ${to}.`, `✓ Barua pepe ya majaribio imetumwa kwa ${to}.`),
            }
          : { tone: 'danger', text: failure(result) },
      );
      return result;
    },
    failure,
  });
}

/**
 * The form is given the props that the card passes on, so saving and cancelling inside it report
 * back to the card.
 */
export function EmailSenderCard() {
  return (
    <SenderCard<EmailSender>
      icon={Mail}
      title={WORDS.email()}
      description={lang(
        'Send notification emails from a mailbox of your own.',
        'Tuma barua pepe za arifa kutoka sanduku lako mwenyewe.',
      )}
      senderOf={({ email }) => email}
      nameOf={({ user }) => user}
      form={(props) => <EmailCredentialsForm {...props} />}
      savedText={({ user }) =>
        lang(`✓ Saved. Emails go out from ${user}.`, `✓ Imehifadhiwa. Barua pepe zitatoka ${user}.`)
      }
      testLabel={lang('Send test email', 'Tuma ya majaribio')}
      test={sendTestEmail}
      removal={{
        question: lang(
          'Remove email credentials? Notification emails will stop working until you reconnect.',
          'Ondoa taarifa za barua pepe? Barua pepe za arifa zitasimama hadi utakapounganisha tena.',
        ),
        request: () => companyData.call('DELETE /notification-settings/email'),
      }}
    />
  );
}
