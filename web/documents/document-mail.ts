import type { SenderState } from '#contract/documents/sending.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { DocMailOptions } from './mail/mail-options.ts';
import type { Person, TextChannelRequest } from './mail/person-messages.ts';
import { NO_SENDER, type SenderApi, senderApi } from './mail/sender-api.ts';

const loadPersonMessages = () => import('./mail/person-messages.ts');

/** Shows the Send Mail sheet. It only composes: the options' `send` delivers. */
export async function openDocMail(options: DocMailOptions): Promise<void> {
  await (await forDialog(import('./mail/mail-sheet.tsx')))?.showMailSheet(options);
}

/** E-mails or texts one person, with a greeting and the company's sign-off. */
export async function openPerson(person: Person): Promise<void> {
  await (await forDialog(loadPersonMessages()))?.composeMessage(person, { branded: false });
}

/** As `openPerson`, for a text that the company's marketing template will wrap. */
export async function openMarketing(person: Person): Promise<void> {
  await (await forDialog(loadPersonMessages()))?.composeMessage(person, { branded: true });
}

/** The SMS and WhatsApp copies of a marketing e-mail that a module composed in a sheet of its own. */
export async function deliverTextChannels(request: TextChannelRequest) {
  return (await loadPersonMessages()).sendTextCopies(request);
}

/** Lets the member connect their own mailbox and edit their signature. `onDone` runs after a change. */
async function manageSender(adapter: SenderApi = senderApi, onDone?: () => unknown): Promise<void> {
  const [{ openSenderDialog }, loaded] = await Promise.all([import('./mail/sender-dialog.tsx'), adapter.load()]);
  const state: SenderState = loaded.ok ? loaded.data : NO_SENDER;
  if (await openSenderDialog(adapter, state)) await onDone?.();
}

/** @public */
export const VexlaDocMail = { open: openDocMail, openPerson, openMarketing, deliverTextChannels, manageSender };

Object.assign(globalThis, { VexlaDocMail });
