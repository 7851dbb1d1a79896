/*
 * Records a guarantor's consent in one dialog, by camera photo, signed form or a code sent by SMS.
 * Photo and signed form share one path: the file is uploaded, its address is recorded as evidence,
 * and a copy is filed in the register. The SMS path has two steps, since sending a code only
 * reveals the form in which it is then verified. Whichever way succeeds calls onRecorded, which
 * closes the dialog.
 */
import { useSignal } from '@preact/signals';
import { Camera, FileSignature, MessageSquareText } from 'lucide-preact';
import type { Guarantor } from '#contract/microfinance/applications/application.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { captureToFile, fileDocument, PICTURES_AND_PDFS, uploadMedia } from '../files/uploads.ts';
import { lendingData, serverReason } from '../lending-data.ts';

/**
 * The keys double as the method values sent to the server and read back from a guarantor, so
 * renaming one changes more than a label.
 */
export const consentMethods = vocabulary({
  photo: ['Consent photo (camera)', 'Picha ya ridhaa (kamera)'],
  otp: ['Code by SMS', 'Msimbo kwa SMS'],
  signature: ['Signed consent form', 'Fomu ya ridhaa iliyosainiwa'],
});

/**
 * The code method is left out because it has no file to upload and is confirmed through CodeForm
 * instead.
 */
type Evidence = 'photo' | 'signature';

interface ConsentProps {
  params: { guarantorId: string };
  onRecorded: () => void;
}

/**
 * The steps depend on each other: the consent needs the address that the upload returns, and the
 * copy is filed only after the consent is recorded. A failed upload is returned as it is, before
 * any consent request is made.
 */
async function recordEvidence(params: ConsentProps['params'], method: Evidence, file: File): Promise<Result> {
  const owner = { entityType: 'guarantor', entityId: params.guarantorId };
  const upload = await uploadMedia(file, owner);
  if (!upload.ok) return upload;
  const body = { method, evidenceUrl: upload.data.fileUrl };
  const recorded = await lendingData.call('POST /mf/guarantors/:guarantorId/consent/record', {
    bare: true,
    params,
    body,
  });
  // The consent holds the evidence's address, so it stands even if the register gets no copy.
  const filing = { ...owner, documentType: 'guarantor_agreement', description: consentMethods.label(method) };
  if (recorded.ok) await fileDocument(upload.data, filing);
  return recorded;
}

function CodeForm({ params, onRecorded, sentTo }: ConsentProps & { sentTo: string }) {
  const form = useForm({
    initial: { otp: '' },
    // A valid code makes the expression false, which stands for no error. For example, '123456 '
    // is trimmed and passes, while '12345' or '12a456' gives the message. The submit step trims
    // again, because validation does not change the field's value.
    validate: ({ otp }) => ({
      otp: !/^\d{6}$/.test(otp.trim()) && lang('Enter the 6-digit code', 'Weka msimbo wa tarakimu 6'),
    }),
    submit: ({ otp }) =>
      lendingData.call('POST /mf/guarantors/:guarantorId/consent/otp/verify', {
        bare: true,
        params,
        body: { otp: otp.trim() },
      }),
    onSaved() {
      toast(lang('Consent verified via OTP!', 'Ridhaa imethibitishwa kwa OTP!'));
      onRecorded();
    },
    failure: serverReason(),
  });
  return (
    <Form form={form} columns={1} footer={<SubmitButton of={form}>{lang('Verify', 'Thibitisha')}</SubmitButton>}>
      <TextField
        label={lang(
          `Code sent to ${sentTo}. Ask them for the code they received:`,
          `Msimbo umetumwa kwa ${sentTo}. Muulize msimbo aliopokea:`,
        )}
        inputMode="numeric"
        maxLength={6}
        placeholder="000000"
        field={form.fields.otp}
      />
    </Form>
  );
}

function ConsentWays({ params, onRecorded }: ConsentProps) {
  // Undefined means that no code is out, and an empty string means that one was sent but the
  // answer named no phone number. The test for showing CodeForm must therefore compare with
  // undefined, since a plain truth test would hide the form in the second case.
  const sentTo = useSignal<string | undefined>(undefined);
  const isUploading = useSignal(false);

  async function record(method: Evidence, file: File | undefined, success: string) {
    // An empty choice of files or a capture that gives no photo arrives here as undefined and ends
    // without a message.
    if (!file) return;
    // Only the signature button reads this flag, so a photo upload leaves it false.
    isUploading.value = method === 'signature';
    const isRecorded = await runRequest({
      request: () => recordEvidence(params, method, file),
      success,
      failure: serverReason(),
    });
    // Reset after failure as well as success, so that the button can be used for another try.
    isUploading.value = false;
    if (isRecorded) onRecorded();
  }

  async function takePhoto() {
    const photo = await captureToFile(lang('Consent photo', 'Picha ya ridhaa'), 'consent');
    await record('photo', photo, lang('Consent recorded!', 'Ridhaa imerekodiwa!'));
  }

  async function sendCode() {
    // Clearing this first removes the form of an earlier code, so a resend starts with an empty
    // box and a failed resend leaves no form open for the old code.
    sentTo.value = undefined;
    const sent = await lendingData.call('POST /mf/guarantors/:guarantorId/consent/otp/send', {
      bare: true,
      params,
      body: {},
    });
    // The form appears through this assignment alone; runRequest gets no success text because the
    // new form already shows that the code went out.
    if (sent.ok) sentTo.value = sent.data.phoneNumber ?? '';
    return sent;
  }

  const signed = lang('Signed consent recorded!', 'Ridhaa (sahihi) imerekodiwa!');
  return (
    <Stack gap="small">
      <Button icon={Camera} fullWidth onClick={takePhoto}>
        {consentMethods.label('photo')}
      </Button>
      <ChooseFiles accept={PICTURES_AND_PDFS} onFiles={([file]) => record('signature', file, signed)}>
        {(open) => (
          <Button icon={FileSignature} fullWidth busy={isUploading.value} onClick={open}>
            {consentMethods.label('signature')}
          </Button>
        )}
      </ChooseFiles>
      <Button
        icon={MessageSquareText}
        fullWidth
        busyLabel={lang('Sending SMS...', 'Inatuma SMS...')}
        onClick={() => runRequest({ request: sendCode, failure: serverReason() })}
      >
        {consentMethods.label('otp')}
      </Button>
      {sentTo.value !== undefined && <CodeForm params={params} sentTo={sentTo.value} onRecorded={onRecorded} />}
    </Stack>
  );
}

export function openConsent({ guarantorId, firstName, lastName }: Guarantor) {
  return openDialog((close) => (
    <Dialog title={lang('Record consent', 'Rekodi ridhaa')} description={`${firstName} ${lastName}`} size="small">
      <ConsentWays params={{ guarantorId }} onRecorded={close} />
    </Dialog>
  ));
}
