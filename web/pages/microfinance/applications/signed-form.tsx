/*
 * Files the signed application form as a document of the application, finds it again, and offers
 * the link and the form field for it. The upload and the lookup share one entity type and one
 * document type, which is what ties them together.
 */
import { Paperclip } from 'lucide-preact';
import { type FiledDocument, newestFirst } from '#contract/microfinance/office/filed-document.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openStoredFile } from '../files/stored-file.tsx';
import { fileError, PICTURES_AND_PDFS, uploadAndFile } from '../files/uploads.ts';
import { lendingData } from '../lending-data.ts';

/**
 * Used for filing and for finding. With a different value, forms already on file would no longer
 * be found.
 */
const documentType = 'signed_loan_application';

/** Answers a warning when the form is not on file. The application stays saved either way. */
export async function fileSignedForm(applicationId: string, [file]: File[]): Promise<string | undefined> {
  // The form is optional, so no chosen file counts as success and gives no warning.
  if (!file) return undefined;
  const description = 'Filled and signed loan application form';
  const filed = await uploadAndFile(file, {
    entityType: 'application',
    entityId: applicationId,
    documentType,
    description,
  });
  const opening = lang('Warning: signed application did not upload: ', 'Onyo: fomu iliyosainiwa haijapakiwa: ');
  return filed.ok ? undefined : fileError(filed, opening);
}

/**
 * Documents of other types can belong to the same application, so the type is checked after
 * sorting, and the first match is the latest signed form. While the list is loading the answer is
 * undefined, just as when nothing is on file.
 */
export function useSignedForm(applicationId: string): FiledDocument | undefined {
  const query = { entityType: 'application', entityId: applicationId };
  const filed = lendingData.useList('GET /mf/documents', 'documents?', { bare: true, query }).data ?? [];
  return newestFirst(filed).find((document) => document.documentType === documentType);
}

export function SignedFormLink({ fileUrl, fileName }: FiledDocument) {
  // `||` also replaces an empty file name, which would leave a link without text.
  const name = fileName || lang('Signed form', 'Fomu iliyosainiwa');
  return (
    <Button variant="link" size="small" icon={Paperclip} onClick={() => openStoredFile(fileUrl, name)}>
      {name}
    </Button>
  );
}

export function SignedFormField({ field, onFile }: { field: Field<File[]>; onFile?: FiledDocument | undefined }) {
  // A new file is added beside the old one, and the lookup then prefers the newer.
  const hint = onFile && (
    <>
      <SignedFormLink {...onFile} /> —{' '}
      {lang('on file. Choose a file to add a newer copy.', 'iko kwenye faili. Chagua faili kuongeza nakala mpya.')}
    </>
  );
  return (
    <FileField
      label={lang('Signed application form', 'Fomu ya maombi iliyosainiwa')}
      accept={PICTURES_AND_PDFS}
      hint={hint}
      field={field}
    />
  );
}
