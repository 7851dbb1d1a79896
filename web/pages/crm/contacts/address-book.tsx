/*
 * Shows the address book by placing a ContactDirectory on a screen with its own badge and actions.
 * Widget and badge read the same directory state, so the number in the title belongs to the
 * contacts being browsed. Opening, messaging, adding and importing are handed on to the CRM
 * openers and people actions.
 */
import { Upload } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { ContactDirectory } from '#widgets/contact-directory/contact-directory.tsx';
import { openBulkImportModal, openCrmEmailCompose, openNewLeadModal } from '../openers.ts';
import { directory } from './directory.ts';
import { openContact } from './people-actions.ts';

export function View() {
  useFresh(directory.page);
  // Without counts there is no badge at all; once they exist, a missing total reads as (0).
  const counts = directory.counts.value;
  return (
    <Screen
      id="tab-new-contacts"
      title={lang('Address Book', 'Kitabu cha Anwani')}
      badge={counts && <span class="muted">{`(${counts.all ?? 0})`}</span>}
      mainAction={{ label: lang('Add contact', 'Ongeza anwani'), run: () => openNewLeadModal('contact') }}
      moreActions={[
        { label: lang('Bulk Import', 'Leta kwa Wingi'), icon: Upload, run: () => openBulkImportModal('contact') },
      ]}
    >
      <ContactDirectory
        directory={directory}
        onOpen={(contact) => void openContact(contact)}
        onMessage={({ emailAddress: to, fullName: name, phoneNumber: phone }) =>
          void openCrmEmailCompose({ to, name, phone })
        }
      />
    </Screen>
  );
}
