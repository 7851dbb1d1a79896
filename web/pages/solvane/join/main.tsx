import type { BodyOf } from '#contract/requests.ts';
import { addressOf } from '#core/requests/call.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { withQuery } from '#core/requests/request.ts';
import { navigateAfterAuth } from '#core/session/landing/access.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { writeChoice } from '#core/storage/storage.ts';
import { pause } from '#core/time/pause.ts';
import { showInSwahili, SwahiliPage } from '#features/event-claims/swahili-page.tsx';
import { createSignUpSave } from '#features/sign-in/sign-up-save.ts';
import { startPublicPage } from '#shell/start-public-page.tsx';
import { LinkButton } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';

const WORKSPACE = '/solvane/';
const WELCOME_MS = 600;

const signUpData = createModuleData();
const query = new URLSearchParams(location.search);
const forceNew = query.get('forceNew') === '1' || query.get('new') === '1';

const register = createSignUpSave(
  (body: BodyOf<'POST /auth/register-solvane'>) => signUpData.call('POST /auth/register-solvane', { body }),
  ({ email, phone }) => [email, phone],
);

function SignUpPage() {
  const form = useForm({
    initial: { name: query.get('name') ?? '', email: query.get('email') ?? '', phone: query.get('phone') ?? '' },
    async submit({ name, email, phone }) {
      const person = { name: name.trim(), email: email.trim(), phone: phone.trim() };
      const { result, warning } = await register({ ...person, lang: 'sw', forceNew });
      if (warning) await vxAlert(warning);
      return result;
    },
    failure: { fallback: 'Imeshindikana. Jaribu tena.', unreachable: 'Tatizo la mtandao. Jaribu tena.' },
    onSaved(session) {
      saveAuth(session);
      // A new workspace must not open on an event of an earlier one.
      writeChoice('solvane.eventId', null);
      void pause(WELCOME_MS).then(() => navigateAfterAuth(WORKSPACE));
    },
  });
  const { fields } = form;
  const submit = form.saved.value ? (
    <Notice id="ok" tone="success">
      Akaunti imeundwa! Tunakufungua Solvane…
    </Notice>
  ) : (
    <SubmitButton id="submit" of={form} size="large" fullWidth busyLabel={forceNew ? 'Inaunda mpya…' : 'Inaunda…'}>
      Unda akaunti ya Solvane
    </SubmitButton>
  );
  return (
    <SwahiliPage title="Unda akaunti" sub="Waalikwa, ahadi, michango na maandalizi ya sherehe yako, mahali pamoja.">
      <Form form={form} columns={1} messageId="err" footer={submit}>
        <TextField id="name" field={fields.name} label="Jina kamili" autoComplete="name" required />
        <TextField id="email" field={fields.email} label="Barua pepe" type="email" autoComplete="email" required />
        <TextField id="phone" field={fields.phone} label="Namba ya simu" type="tel" placeholder="07XXXXXXXX" required />
      </Form>
      <LinkButton
        id="googleBtn"
        href={addressOf('GET /auth/google/start', {
          query: { action: 'login', module: 'solvane', redirect: WORKSPACE },
        })}
        fullWidth
      >
        Endelea na Google
      </LinkButton>
      <LinkButton href={withQuery('/login/', { redirect: WORKSPACE, module: 'solvane' })} variant="link">
        Una akaunti tayari? Ingia
      </LinkButton>
    </SwahiliPage>
  );
}

startPublicPage(SignUpPage, { beforeShowing: showInSwahili });
