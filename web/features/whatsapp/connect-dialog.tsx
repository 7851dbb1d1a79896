/*
 * Asks for the access token and the two identifiers of a WhatsApp number, posts them to the server
 * and tells the caller whether the number was connected. The form dialog handles the input and
 * calls `connect` to submit it. After a save the shared connection state is invalidated, so that
 * it no longer rests on what was known before.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { whatsAppConnection } from './whatsapp-connection.ts';

interface MetaCredentials {
  accessToken: string;
  wabaId: string;
  phoneNumberId: string;
}

/**
 * Gives back the result on success and a text for the user on failure. White space around the
 * values is cut off here, as copied text often brings some along.
 */
async function connect({ accessToken, wabaId, phoneNumberId }: MetaCredentials) {
  const result = await companyData.call('POST /social-media/whatsapp/connect-manual', {
    body: {
      createdByUserId: actingUserId(),
      phoneNumberId: phoneNumberId.trim(),
      wabaId: wabaId.trim(),
      accessToken: accessToken.trim(),
    },
  });
  // Both tests are needed: a reply with a good status can still lack `success`, and it then has to
  // count as a failure.
  if (result.ok && result.data.success) return result;
  // `ok` is set to false by hand for that case, while the status and the reply's own words are
  // kept for the text.
  return failureText(
    { ok: false, status: result.status, data: { ...result.data } },
    {
      opening: lang('Failed: ', 'Imeshindwa: '),
      fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
      unreachable: lang('Network error — could not save.', 'Hitilafu ya mtandao — haikuhifadhiwa.'),
      order: ['detail', 'message', 'error'],
    },
  );
}

/** Connects a number by the identifiers that Meta issued. Resolves with whether it was connected. */
export async function openWhatsAppConnectDialog(): Promise<boolean> {
  const connected = await openFormDialog({
    title: 'WhatsApp Business',
    description: lang(
      'Copy these from WhatsApp → API Setup in your Meta app.',
      'Nakili hizi kutoka WhatsApp → API Setup kwenye programu yako ya Meta.',
    ),
    initial: { accessToken: '', wabaId: '', phoneNumberId: '' },
    // White space alone counts as missing, in keeping with the trimming in `connect`. With all
    // three filled in this gives `false`, meaning no problem.
    validate: (values) =>
      Object.values(values).some((value) => !value.trim()) &&
      lang(
        'Access Token, WABA ID, and Phone Number ID are required.',
        'Access Token, WABA ID na Phone Number ID zinahitajika.',
      ),
    submit: connect,
    submitLabel: lang('Connect', 'Unganisha'),
    success: lang('✓ WhatsApp connected.', '✓ WhatsApp imeunganishwa.'),
    onSaved: () => whatsAppConnection.invalidate(),
    body: ({ fields }) => (
      <>
        <PasswordField wide id="wa-meta-token" field={fields.accessToken} required label="Access Token" />
        <TextField id="wa-meta-waba" inputMode="numeric" field={fields.wabaId} required label="WABA ID" />
        <TextField
          id="wa-meta-phone"
          inputMode="numeric"
          field={fields.phoneNumberId}
          required
          label="Phone Number ID"
        />
      </>
    ),
  });
  // The form dialog gives undefined when it was closed without a save.
  return connected !== undefined;
}
