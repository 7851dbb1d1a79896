/*
 * Shows deleted contacts, groups, templates and campaigns in one list, and restores them one at a
 * time. `TrashList` does the drawing; this code supplies the words, the detail under each name,
 * the days left and the restore request. Refusals of a restore use the same wording as the other
 * writes of the SMS page.
 */
import { DAY_MS } from '#contract/durations.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { TrashEntry } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { TrashList } from '#widgets/trash-list.tsx';
import { bulkData, signed } from '../bulk-data.ts';
import { contactsCount, refusals } from '../words.ts';

/**
 * The keys are the `kind` values of the entries and also become the filter tabs.
 */
const kinds = vocabulary({
  contact: ['Contacts', 'Anwani'],
  group: ['Groups', 'Makundi'],
  template: ['Templates', 'Violezo'],
  campaign: ['Campaigns', 'Kampeni'],
});

/** What the server may add later counts as a campaign. */
const kindName = (kind: string) => kinds.label(kinds.values.some((known) => known === kind) ? kind : 'campaign');

/**
 * The detail depends on the kind: a contact has a phone number there, and a group a count, so "12"
 * reads "12 contacts". An empty group detail fails the digit test and stays empty; `Number('')`
 * would have claimed 0 contacts.
 */
function detailOf({ kind, detail = '' }: TrashEntry): string {
  if (kind === 'contact') return formatPhone(detail);
  return kind === 'group' && /^\d+$/.test(detail) ? contactsCount(Number(detail)) : detail;
}

const restore = ({ id }: TrashEntry) =>
  runRequest({
    // There is nothing to say beyond the id, yet the empty body still goes through `signed` like
    // other writes.
    request: () => bulkData.call('POST /solvane/bulk/trash/:id/restore', { params: { id }, body: signed({}) }),
    success: lang('Restored', 'Imerejeshwa'),
    failure: refusals(),
  });

export function View() {
  return (
    <Screen
      title={WORDS.trash()}
      description={lang('What you delete stays here for 30 days.', 'Unachofuta hukaa hapa kwa siku 30.')}
    >
      <TrashList<TrashEntry>
        source={bulkData.useList('GET /solvane/bulk/trash', 'entries')}
        rowKey={(entry) => entry.id}
        filters={[
          {
            label: WORDS.type(),
            all: lang('All', 'Zote'),
            options: kinds.options(),
            // Counted from the entry's own `purgeAt`. A started day counts whole, so 36 hours left
            // read 2, and a time already past reads 0, not a negative number.
            value: (entry) => entry.kind,
            tabs: true,
          },
        ]}
        columns={[
          textColumn(WORDS.name(), (entry) => entry.label, { strong: true, detail: detailOf }),
          textColumn(WORDS.type(), (entry) => kindName(entry.kind)),
          numberColumn(lang('Days left', 'Siku zilizobaki'), ({ purgeAt }) =>
            Math.max(0, Math.ceil((Date.parse(purgeAt) - Date.now()) / DAY_MS)),
          ),
        ]}
        deletedAt={(entry) => entry.deletedAt}
        restore={restore}
      />
    </Screen>
  );
}
