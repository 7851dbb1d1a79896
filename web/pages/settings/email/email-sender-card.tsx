import { useSignal } from '@preact/signals';
import { Mail, Send } from 'lucide-preact';
import type { EmailSender, NotificationSettings } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { type CardMessage, ConnectionCard, connectionLook, couldNotRemove } from '#features/connection-card.tsx';
import { notificationSettings } from '#features/notification-settings.ts';
import { Button } from '#ui/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/layout.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { runRequest } from '#ui/run-request.ts';
import { EmailCredentialsForm } from './email-credentials-form.tsx';
import { explainEmailFailure } from './mail-rules.ts';

async function sendTestEmail(): Promise<CardMessage | undefined> {
  const to = (
    await vxPrompt(lang('Send a test email to:', 'Tuma barua pepe ya majaribio kwa:'), actor.peek()?.email)
  )?.trim();
  if (!to) return undefined;
  const result = await companyData.call('POST /notification-settings/email/test', { body: { to } });
  return result.ok
    ? { tone: 'success', text: lang(`✓ Test email sent to ${to}.`, `✓ Barua pepe ya majaribio imetumwa kwa ${to}.`) }
    : { tone: 'danger', text: explainEmailFailure(failureText(result)) };
}

export function EmailSenderCard() {
  const isEditing = useSignal(false);
  const message = useSignal<CardMessage>();

  function edit() {
    message.value = undefined;
    isEditing.value = true;
  }

  function saved(email: EmailSender) {
    isEditing.value = false;
    message.value = {
      tone: 'success',
      text: lang(`✓ Saved. Emails go out from ${email.user}.`, `✓ Imehifadhiwa. Barua pepe zitatoka ${email.user}.`),
    };
  }

  async function remove() {
    const removed = await runRequest({
      confirm: lang(
        'Remove email credentials? Notification emails will stop working until you reconnect.',
        'Uondoe taarifa za barua pepe? Barua pepe za arifa zitasimama hadi utakapounganisha tena.',
      ),
      request: () => companyData.call('DELETE /notification-settings/email'),
      failure: couldNotRemove,
    });
    if (removed) message.value = undefined;
  }

  function body({ email }: NotificationSettings) {
    if (isEditing.value)
      return <EmailCredentialsForm saved={email} onSaved={saved} onCancel={() => (isEditing.value = false)} />;
    if (!email)
      return (
        <Row>
          <Button onClick={edit}>{lang('Connect', 'Unganisha')}</Button>
        </Row>
      );
    return (
      <Row>
        <Button onClick={edit}>{WORDS.edit()}</Button>
        <Button icon={Send} onClick={async () => (message.value = await sendTestEmail())}>
          {lang('Send test email', 'Tuma ya majaribio')}
        </Button>
        <Button variant="ghost" onClick={remove}>
          {WORDS.remove()}
        </Button>
      </Row>
    );
  }

  return (
    <ConnectionCard
      icon={Mail}
      title={WORDS.email()}
      description={lang(
        'Send notification emails from a mailbox of your own.',
        'Tuma barua pepe za arifa kutoka sanduku lako mwenyewe.',
      )}
      resource={notificationSettings}
      status={({ email }) => connectionLook(email?.user)}
      message={message.value}
    >
      {body}
    </ConnectionCard>
  );
}
