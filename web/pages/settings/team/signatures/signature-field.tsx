/*
 * Lets a signature picture be uploaded for one staff member and shows the one on file. A chosen
 * file is checked for size and transparency, uploaded, and then its address is written into that
 * person's staff profile in the tenant settings. The preview and the notice about a required
 * signature both read those same settings, so they follow what is stored there and not the file
 * just picked.
 */
import { useSignal } from '@preact/signals';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { changeTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { markLetterheadChanged } from '#documents/letterhead/tenant-context.ts';
import { memberMustHaveSignature, signatureOf, type Signer, withStaffProfile } from '#features/team/staff-profiles.ts';
import { PicturePreview } from '#features/workspace-images/picture-preview.tsx';
import { uploadFile } from '#features/workspace-images/upload-file.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { ACCEPT_MIME, readTransparentImage, TransparencyHint } from '#widgets/transparent-image/transparent-image.tsx';

/** Answers what went wrong, if anything did. */
async function saveSignature(userId: string, file: File): Promise<string | undefined> {
  // Upload and settings are two separate steps. The address of the picture exists only after the
  // first succeeds, so a failed upload ends here with the settings untouched.
  const upload = await uploadFile(file, 'staff_signature');
  if (!upload.ok) {
    return failureText(upload, {
      fallback: lang('Signature upload failed.', 'Imeshindwa kupakia sahihi.'),
      unreachable: lang('Network error uploading signature.', 'Hitilafu ya mtandao katika kupakia sahihi.'),
    });
  }
  // Given as a function of the settings, so the profile change is applied to the settings passed
  // in and not to a copy read before the upload.
  const saved = await changeTenantSettings((settings) =>
    withStaffProfile(settings, { userId, signatureUrl: upload.data }),
  );
  // The picture is already uploaded at this point and is not taken back. Hence the separate
  // wording; a new try starts again with the upload.
  if (!saved.ok)
    return lang(
      'Signature uploaded but could not be saved. Try again.',
      'Sahihi imepakiwa lakini haijahifadhiwa. Jaribu tena.',
    );
  // Reached only when both steps succeeded, since a failure above has already returned.
  markLetterheadChanged();
  return undefined;
}

/**
 * Informs without blocking: a missing signature shows the warning, but nothing here stops the
 * surrounding form from being saved.
 */
function Requirement({ onFile }: { onFile: boolean }) {
  if (onFile) return <Text tone="success">{lang('✓ Signature on file', '✓ Sahihi imehifadhiwa')}</Text>;
  return (
    <Text tone="danger" size="small">
      {lang(
        'This role signs documents but has no signature on file. You can save now; payslips and letters print with a blank signature line until you upload one.',
        'Mwenye jukumu hili husaini hati lakini hana sahihi iliyohifadhiwa. Unaweza kuhifadhi sasa; payslip na barua zitachapishwa bila sahihi hadi uipakie.',
      )}
    </Text>
  );
}

/** Saved as soon as it is chosen, apart from the form around it. */
export function SignatureField({ userId, signer }: { userId: string; signer: Signer }) {
  const status = useSignal('');

  // Takes the first file and ignores the others. An empty list gives undefined and ends quietly.
  async function take([file]: File[]) {
    if (!file) return;
    // Size is checked before the picture is read, so an oversized file costs no decoding.
    if (file.size > 2 * MEGABYTE)
      return toast(lang('Signature must be under 2MB.', 'Sahihi iwe chini ya MB 2.'), 'error');
    // The result serves as a yes or no here: what gets uploaded is the original file, not the
    // picture that was read.
    if (!(await readTransparentImage(file, lang('Signature', 'Sahihi')))) return;
    status.value = lang('Uploading…', 'Inapakia…');
    const problem = await saveSignature(userId, file);
    // A problem clears the note, so that "Uploading…" does not remain under the field. Success
    // leaves the file's name there with "saved" after it.
    status.value = problem ? '' : `${file.name} • ${lang('saved', 'imehifadhiwa')}`;
    toast(problem ?? lang('Signature saved.', 'Sahihi imehifadhiwa.'), problem ? 'error' : 'success');
  }

  return (
    <FieldSet legend={lang('Signature', 'Sahihi')} description={<TransparencyHint />}>
      <Stack gap="small">
        <Loaded resource={tenantSettings}>
          {(settings) => (
            <>
              <PicturePreview
                id="em-signature-preview"
                shape="signature"
                address={signatureOf(settings, userId)}
                alt={lang('signature', 'sahihi')}
                empty={lang('No signature uploaded yet', 'Bado hakuna sahihi iliyopakiwa')}
              />
              {memberMustHaveSignature(settings, signer) && (
                <Requirement onFile={signatureOf(settings, userId) !== ''} />
              )}
            </>
          )}
        </Loaded>
        <DropZone
          accept={ACCEPT_MIME}
          title={lang('Upload a signature', 'Pakia sahihi')}
          note={status.value}
          onFiles={(files) => void take(files)}
        />
      </Stack>
    </FieldSet>
  );
}
