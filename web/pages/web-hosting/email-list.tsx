/*
 * Lists the hosting services with two links for each, one to its mailboxes and one to its webmail.
 * The rows and their source come from the shared service list settings, so this screen adds just
 * its column and the links.
 */
import type { HostingService } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { linkAction, panelLinks, serviceColumn, serviceListProps } from './account.ts';

export function View() {
  return (
    <Screen title={WORDS.email()}>
      <RecordList<HostingService>
        {...serviceListProps()}
        columns={[serviceColumn()]}
        rowActions={(service) => [
          linkAction(lang('Manage Mailboxes', 'Simamia Masanduku ya Barua'), panelLinks(service).mailboxes),
          linkAction(lang('Access Email', 'Fungua Barua Pepe'), panelLinks(service).webmail),
        ]}
      />
    </Screen>
  );
}
