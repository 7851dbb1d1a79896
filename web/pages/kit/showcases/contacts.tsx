/*
 * Shows a contact directory together with two ways of importing into it. One directory state, made
 * at module level, is shared by the list and both imports, so a finished import can reload what
 * the list shows. The session is installed first, while the module loads, and the showcase becomes
 * available after that.
 */
import { companyData } from '#core/session/company-data.ts';
import { installSession } from '#core/session/install-session.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { ContactDirectory } from '#widgets/contact-directory/contact-directory.tsx';
import { createContactDirectory } from '#widgets/contact-directory/directory-state.ts';
import { openContactImport } from '#widgets/contact-import/contact-import.tsx';
import { openImportWizard } from '#widgets/data-import/import-wizard.tsx';

await installSession();

/**
 * Lives outside the component, so drawing the showcase again keeps the same directory.
 */
const directory = createContactDirectory();

/**
 * Narrows a wizard value of unknown type: text passes through, anything else becomes `undefined`.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/**
 * The column keys are the names under which `onImport` reads each record, so the two have to
 * change together. The column labelled "First met" is a date that is sent as the contact's
 * `notes`.
 */
function importWithWizard() {
  return openImportWizard({
    key: 'contacts',
    title: 'Import contacts',
    intro: 'People who are already in the address book are skipped.',
    noun: 'contact',
    nounSw: 'anwani',
    columns: [
      { key: 'fullName', label: 'Name', required: true, aliases: ['jina'], hint: 'The person or the business' },
      { key: 'emailAddress', label: 'Email', hint: 'Where documents are sent' },
      { key: 'phoneNumber', label: 'Phone', type: 'phone', aliases: ['simu'] },
      { key: 'notes', label: 'First met', type: 'date', hint: 'Day first: 31/01/2026' },
    ],
    sampleRows: [{ fullName: 'Asha Mwinyi', phoneNumber: '+255712345678', notes: '31/01/2026' }],
    // Sends all the records in one request. A name that is not text becomes an empty string, so
    // `fullName` is always present, while the other three fields may stay `undefined`.
    onImport: (records) =>
      companyData.call('POST /crm/contacts/import', {
        body: {
          source: 'csv_import',
          contacts: records.map(({ fullName, emailAddress, phoneNumber, notes }) => ({
            fullName: textOf(fullName) ?? '',
            emailAddress: textOf(emailAddress),
            phoneNumber: textOf(phoneNumber),
            notes: textOf(notes),
          })),
        },
      }),
    onDone({ imported }) {
      // The count comes from the import's result, not from the number of rows handed over.
      toast(`${imported} created`);
      directory.reload();
    },
  });
}

export function Showcase() {
  return (
    <>
      <Row>
        <Button onClick={importWithWizard}>Import wizard</Button>
        <Button
          onClick={() => openContactImport({ title: 'Bulk Import', allowTypeSwitch: true, onDone: directory.reload })}
        >
          Contact import
        </Button>
      </Row>
      <ContactDirectory
        directory={directory}
        onOpen={({ fullName }) => toast(`Open ${fullName}`, 'info')}
        onMessage={({ fullName }) => toast(`Write to ${fullName}`, 'info')}
      />
    </>
  );
}
