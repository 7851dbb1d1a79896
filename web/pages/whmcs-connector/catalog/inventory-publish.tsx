/*
 * Lets the user tick catalog rows and publish them to the inventory in one request. The selection
 * and the last result are signals owned by the screen: the table fills the first, publishing reads
 * it, and the result feeds the summary notice above the table. Rows come from the shared catalog
 * list, and an empty table offers the sync action instead.
 */
import { useSignal } from '@preact/signals';
import { PackagePlus } from 'lucide-preact';
import type { ReplyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { act, warn } from '../frame/act.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { connector } from '../frame/connector.ts';
import { catalog, catalogColumns, emptyCatalog, syncAction } from './catalog.ts';

type PublishResult = ReplyOf<'POST /whmcs-connector/publish'>;

/**
 * One failure is enough to turn the notice into a warning. The counts cover both lists in full,
 * but just the first published link and the first error are spelled out.
 */
function PublishSummary({ published = [], failed = [] }: PublishResult) {
  const counts = dotted(
    `${lang('Published', 'Zimechapishwa')}: ${published.length}`,
    `${lang('Failed', 'Zimeshindwa')}: ${failed.length}`,
  );
  return (
    <Notice id="publishSummary" tone={failed.length > 0 ? 'warning' : 'success'} title={counts}>
      {published[0] && (
        <div>
          {lang('Latest inventory link: ', 'Kiungo cha mwisho cha stoki: ')}
          <code>{published[0].inventoryItemId}</code>
        </div>
      )}
      {failed[0] && <Text tone="danger">{failed[0].error || lang('Publish failed', 'Imeshindwa kuchapisha')}</Text>}
    </Notice>
  );
}

export function View() {
  // Holds the keys given by rowKey, which are item ids, so the set can be sent as itemIds without
  // mapping.
  const selection = useSignal<ReadonlySet<string>>(new Set());
  const summary = useSignal<PublishResult>();

  async function publishItems() {
    if (selection.value.size === 0)
      return warn(lang('Select at least one catalog row to publish.', 'Chagua angalau mstari mmoja wa kuchapisha.'));
    // The result is assigned even when it is falsy, which removes the summary of an earlier run.
    summary.value = await act({
      request: () =>
        connector.call('POST /whmcs-connector/publish', {
          body: { itemIds: [...selection.value], createdByUserId: actingUserId() },
        }),
      // With three rows picked and one refused, this reads "Published: 2, failed: 1" and is marked
      // as a warning although the request itself succeeded.
      done: ({ published = [], failed = [] }) => ({
        text: lang(
          `Inventory publish finished. Published: ${published.length}, failed: ${failed.length}.`,
          `Uchapishaji umekamilika. Zimechapishwa: ${published.length}, zimeshindwa: ${failed.length}.`,
        ),
        isWarning: failed.length > 0,
      }),
      failed: lang('Inventory publish failed', 'Imeshindwa kuchapisha kwenye stoki'),
    });
    // The selection survives a run without a result, so the user can try again without ticking the
    // rows anew. A new Set is assigned because a signal notifies on a new value, not on a change
    // inside the old one.
    if (summary.value) selection.value = new Set();
  }

  return (
    <ConnectedScreen
      id="tab-publish"
      title={lang('Inventory Publish', 'Chapisha kwenye Stoki')}
      mainAction={{ label: lang('Publish selected', 'Chapisha zilizochaguliwa'), icon: PackagePlus, run: publishItems }}
    >
      {summary.value && <PublishSummary {...summary.value} />}
      <RecordList
        source={catalog}
        rowKey={(item) => item.itemId}
        selection={selection}
        columns={catalogColumns()}
        empty={emptyCatalog()}
        emptyAction={syncAction()}
      />
    </ConnectedScreen>
  );
}
