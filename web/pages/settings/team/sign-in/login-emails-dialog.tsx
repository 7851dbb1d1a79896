/*
 * Shows the ways a team member can sign in and lets them be added or removed. The dialog loads the
 * member's sign-in methods once and passes them to the list, while the form for adding an email
 * works from the member alone. Whether the primary address looks personal or like a work address
 * steers both the badge in the list and which way of adding is recommended. Requests go out
 * through runRequest for single buttons and through useForm for the email field.
 */
import { isEmailAddress } from '#contract/email-address.ts';
import type { SignInMethods, TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { messageOr } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { actor } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { startGoogleLink } from './link-google.ts';

/**
 * The @ must stand directly before the provider's name and a dot directly after it. That catches
 * every ending, such as yahoo with .com or .co.uk, but not a domain that merely ends in one of the
 * names, such as olive.com for live. There is no g flag, so test keeps no position between calls.
 */
const PERSONAL_MAILBOX = /@(gmail|googlemail|yahoo|ymail|outlook|hotmail|live|icloud|me|aol|proton|protonmail)\./i;

/**
 * Anything the pattern does not match counts as business, so this is a hint for badges and advice,
 * not proof of who owns the domain.
 */
const isBusinessAddress = (email: string) => !PERSONAL_MAILBOX.test(email);

/**
 * The primary address comes from the member record and gets a badge but no button, so it cannot be
 * removed here. The other entries come from the loaded methods, and each has its own removal
 * request.
 */
function MethodList({ member, listed }: { member: TeamMember; listed: SignInMethods }) {
  const removeEmail = (email: string) =>
    runRequest({
      confirm: lang(`Remove ${email} as a sign-in email?`, `Ondoa ${email} kama barua pepe ya kuingia?`),
      request: () =>
        serverData.call('DELETE /auth/team/members/:userId/login-emails/:email', {
          params: { userId: member.userId, email },
        }),
      success: lang('Sign-in email removed.', 'Barua pepe ya kuingia imeondolewa.'),
      failure: messageOr(lang('Failed to remove.', 'Imeshindwa kuondoa.')),
    });
  // The link is addressed by googleSub, not by the email shown in the row, so the row must keep
  // both: one to display, one to send.
  const unbind = (googleSub: string) =>
    runRequest({
      confirm: lang('Unbind this Google account?', 'Tenganisha akaunti hii ya Google?'),
      request: () =>
        serverData.call('DELETE /auth/team/members/:userId/google-links/:googleSub', {
          params: { userId: member.userId, googleSub },
        }),
      success: lang('Google account unbound.', 'Akaunti ya Google imetenganishwa.'),
      failure: messageOr(lang('Failed to unbind.', 'Imeshindwa kutenganisha.')),
    });

  return (
    <ItemList>
      <Item
        title={member.email}
        detail={lang('Primary', 'Kuu')}
        trailing={
          isBusinessAddress(member.email) ? (
            <Badge tone="success">{lang('Business email', 'Barua pepe ya kazi')}</Badge>
          ) : (
            <Badge tone="warning">{lang('Personal email', 'Barua pepe binafsi')}</Badge>
          )
        }
      />
      {listed.loginEmails.map(({ email, confirmed }) => (
        <Item
          key={email}
          title={email}
          detail={
            confirmed ? lang('Confirmed', 'Imethibitishwa') : lang('Awaiting confirmation', 'Inasubiri uthibitisho')
          }
          trailing={
            <Button size="small" onClick={() => removeEmail(email)}>
              {WORDS.remove()}
            </Button>
          }
        />
      ))}
      {listed.googleLinks.map(({ googleSub, email }) => (
        <Item
          key={googleSub}
          title={email}
          detail={lang('Google account', 'Akaunti ya Google')}
          trailing={
            <Button size="small" onClick={() => unbind(googleSub)}>
              {lang('Unbind', 'Tenganisha')}
            </Button>
          }
        />
      ))}
    </ItemList>
  );
}

/**
 * Two ways to a first password: 'link' emails a link, 'generate' has a password made and emailed.
 * The dialog renders this when the server has said that the account has no password.
 */
function CreatePassword({ member }: { member: TeamMember }) {
  // The confirm text is optional. The link button passes none, while the generate button passes a
  // question, because that password travels readable in an email.
  const create = (mode: 'link' | 'generate', confirm?: string) =>
    runRequest({
      confirm,
      request: () =>
        serverData.call('POST /auth/team/members/:userId/set-password', { params: member, body: { mode } }),
      // The server's own message is preferred; the ?? falls back to "Done." when the reply has
      // none.
      success: (reply) => reply.message ?? lang('Done.', 'Imekamilika.'),
      failure: lang('Could not create password.', 'Imeshindwa kutengeneza nenosiri.'),
    });
  const inPlainText = lang(
    'Generate a new password and email it (in plain text) to the member?',
    'Tengeneza nenosiri jipya na umtumie mwanatimu kwa barua pepe (likisomeka wazi)?',
  );
  const sending = lang('Sending…', 'Inatuma…');

  return (
    <Notice tone="warning" title={lang('This account has no password yet.', 'Akaunti hii bado haina nenosiri.')}>
      <Row>
        <Button size="small" busyLabel={sending} onClick={() => create('link')}>
          {lang('Email a link', 'Tuma kiungo')}
        </Button>
        <Button size="small" busyLabel={sending} onClick={() => create('generate', inPlainText)}>
          {lang('Generate and email', 'Tengeneza na utume')}
        </Button>
      </Row>
    </Notice>
  );
}

function Recommendation({ isBusiness }: { isBusiness: boolean }) {
  return isBusiness ? (
    <Notice>
      {lang('This is a business email. Recommended: ', 'Hii ni barua pepe ya kazi. Inashauriwa: ')}
      <strong>{lang('bind a Google account', 'unganisha akaunti ya Google')}</strong>
      {lang(' so they can also sign in with Google.', ' ili aweze pia kuingia kwa Google.')}
    </Notice>
  ) : (
    <Notice>
      {lang('This is a personal email. Recommended: ', 'Hii ni barua pepe binafsi. Inashauriwa: ')}
      <strong>{lang('add a work email', 'ongeza barua pepe ya kazi')}</strong>
      {lang(' they can also sign in with.', ' atakayoweza pia kuingia nayo.')}
    </Notice>
  );
}

/**
 * Both ways of adding are offered whatever the address is, and isBusiness decides which button
 * stands out: the Google one for a work address, "Add email" for a personal one.
 */
function AddMethod({ member }: { member: TeamMember }) {
  const isBusiness = isBusinessAddress(member.email);
  const form = useForm({
    initial: { email: '' },
    // A valid address makes this expression false, which stands for no error. The check trims just
    // as submit does, so an address pasted with spaces around it passes and is sent without them.
    validate: ({ email }) => ({
      email: !isEmailAddress(email.trim()) && lang('Enter a valid email address.', 'Weka anwani sahihi ya barua pepe.'),
    }),
    submit: ({ email }) =>
      serverData.call('POST /auth/team/members/:userId/login-emails', {
        params: member,
        body: { email: email.trim() },
      }),
    failure: lang('Could not add email.', 'Imeshindwa kuongeza barua pepe.'),
    // Saving adds the address as unconfirmed, so the message names the address and says that
    // sign-in has to wait for the confirmation link.
    onSaved(_reply, { email }) {
      toast(
        lang(
          `Confirmation link sent to ${email.trim()}. Sign-in works once confirmed.`,
          `Kiungo cha uthibitisho kimetumwa kwa ${email.trim()}. Ataweza kuingia akishathibitisha.`,
        ),
      );
      // Emptied once sent, so the address does not linger as unsaved work for the guard below and
      // another can be typed.
      form.reset({ email: '' });
    },
  });
  // Passed as a function, so the form's state is read when the guard asks, not fixed at the time
  // of rendering.
  useUnsavedGuard(() => form.dirty.value);

  // The Google button hands over a fallback message and nothing about the member. The link
  // therefore goes to whoever is signed in on this device, even when the dialog is open for
  // someone else, and the button's title says so.
  const buttons = (
    <Row justify="end">
      <Button
        variant={isBusiness ? 'primary' : 'secondary'}
        title={lang(
          'Google binds the account of whoever is signed in here.',
          'Google huunganisha akaunti ya aliyeingia hapa.',
        )}
        onClick={() => startGoogleLink(lang('Google linking is not available.', 'Kuunganisha Google hakupatikani.'))}
      >
        {lang('Bind Google account', 'Unganisha akaunti ya Google')}
      </Button>
      <SubmitButton of={form} variant={isBusiness ? 'secondary' : 'primary'} busyLabel={lang('Sending…', 'Inatuma…')}>
        {lang('Add email', 'Ongeza barua pepe')}
      </SubmitButton>
    </Row>
  );
  return (
    <>
      <Recommendation isBusiness={isBusiness} />
      <Form form={form} columns={1} footer={buttons}>
        <TextField type="email" field={form.fields.email} label={lang('Work email', 'Barua pepe ya kazi')} />
      </Form>
    </>
  );
}

/**
 * The form stands outside Loaded, so an email can be added while the list is still loading or has
 * failed. The password notice compares with false strictly: while there is no data the value is
 * undefined, and no warning flashes up.
 */
function LoginEmailsDialog({ member }: { member: TeamMember }) {
  const methods = serverData.useResource('GET /auth/team/members/:userId/login-emails', {
    params: { userId: member.userId },
  });
  const isOwn = member.userId === actor.value?.userId;
  // The || also skips empty strings, so a member without a name is called by email, and one
  // without either by the general words.
  const name = isOwn ? lang('you', 'wewe') : member.fullName || member.email || lang('this member', 'mwanatimu huyu');
  return (
    <Dialog
      title={lang('Sign-in emails', 'Barua pepe za kuingia')}
      description={lang(`Ways to sign in for ${name}.`, `Njia za kuingia: ${name}.`)}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Loaded resource={methods}>{(listed) => <MethodList member={member} listed={listed} />}</Loaded>
      <AddMethod member={member} />
      {methods.data?.hasPassword === false && <CreatePassword member={member} />}
    </Dialog>
  );
}

export const openLoginEmailsModal = (member: TeamMember) => openDialog(() => <LoginEmailsDialog member={member} />);
