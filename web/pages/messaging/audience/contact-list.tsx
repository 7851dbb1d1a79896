/*
 * Shows the contact directory as a screen in messaging, where a contact can be opened as a lead or
 * written to. One directory object feeds both the list and the count in the title, and personOf
 * turns a contact into the name, email and phone that both actions pass on.
 */
import { Upload } from 'lucide-preact';
import type { DirectoryContact } from '#contract/crm/contact.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { useFresh } from '#core/requests/resource.ts';
import { openMarketing } from '#documents/document-mail.ts';
import { leadView } from '#documents/sms-history/lead-view-slot.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { ContactDirectory } from '#widgets/contact-directory/contact-directory.tsx';
import { createContactDirectory } from '#widgets/contact-directory/directory-state.ts';
import { openMsgImportContacts } from '../frame/openers.ts';

/**
 * Created once for the module, so its state outlives the screen. A change to a contact is
 * announced under the contact groups' path, since the groups are built from contacts.
 */
const directory = createContactDirectory({ onChange: () => announceChanges('/messaging/contact-groups') });

/**
 * The parts are filtered before joining, so a contact with only a first name gets no trailing
 * space.
 */
function personOf({ fullName, firstName, lastName, emailAddress = '', phoneNumber = '' }: DirectoryContact) {
  return { name: fullName || [firstName, lastName].filter(Boolean).join(' '), email: emailAddress, phone: phoneNumber };
}

/**
 * View passes this on only while leadView holds something, so without a lead view the contacts
 * have no open action.
 */
function openPerson(contact: DirectoryContact): void {
  const { email, ...known } = personOf(contact);
  leadView.value?.openByEmail(email, known);
}

/**
 * SMS starts switched off for a contact whose phone is empty.
 */
function writeTo(contact: DirectoryContact): void {
  const person = personOf(contact);
  void openMarketing({
    ...person,
    smsOn: person.phone !== '',
    source: 'messaging_contact',
    messageGroup: 'messaging-contact-message',
  });
}

export function View() {
  useFresh(directory.page);
  // Until the counts exist there is no badge, rather than a misleading (0).
  const counts = directory.counts.value;
  return (
    <Screen
      id="tab-new-contacts"
      title={lang('Contacts', 'Mawasiliano')}
      badge={counts && <span id="mnc-count" class="muted">{`(${counts.all ?? 0})`}</span>}
      mainAction={{ label: lang('Import contacts', 'Leta mawasiliano'), icon: Upload, run: openMsgImportContacts }}
    >
      <ContactDirectory
        directory={directory}
        idPrefix="mcd"
        onOpen={leadView.value && openPerson}
        onMessage={writeTo}
      />
    </Screen>
  );
}
