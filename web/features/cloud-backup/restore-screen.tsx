/*
 * Shows the tables of one backup in a dialog, where they can be searched, ticked and restored. The
 * manifest and the naming code are loaded together and become the rows. Restoring is left to a run
 * made for the timestamp; its outcomes fill the result column and its report takes the place of
 * the introductory notice. The buttons only start the run's methods, and the screen redraws as the
 * signals change.
 */
import { useSignal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { Stack, Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { readBackupDetail } from './drive-requests.ts';
import { countsText, createRestoreRun, type RestoreTable, restoreTablesOf, type TableOutcome } from './restore-run.ts';

/** What people call the records of a table that holds several kinds. */
const SOUGHT_AS: Partial<Record<string, string>> = {
  accounting_documents:
    'invoices ankara quotations makadirio bills bili expenses matumizi receipts risiti credit notes sales orders oda',
};

/**
 * Loads the naming code on demand, side by side with the manifest, so neither waits for the other.
 */
async function readTables(timestamp: string) {
  // Caught here because a rejected import would otherwise reject the whole `Promise.all`;
  // undefined names become an ordinary failure below.
  const naming = import('./table-names.ts').catch(() => undefined);
  const [result, names] = await Promise.all([readBackupDetail(timestamp), naming]);
  if (!result.ok) return result;
  const { manifest } = result.data;
  // A manifest without `tables` succeeds with an empty list, which the dialog answers with its
  // warning about older formats. Only a missing manifest or missing names counts as a failed load.
  return manifest && names ? succeed(restoreTablesOf(manifest.tables ?? [], names.describeTable)) : fail('');
}

/**
 * The checks depend on their order: `in` throws on a string, so 'running' must be dealt with
 * before `refused` is looked for. What remains is a table's result with its counts.
 */
function Outcome({ outcome }: { outcome: TableOutcome | undefined }) {
  // Covers tables not restored yet and those whose mark was taken off again.
  if (!outcome) return null;
  if (outcome === 'running') return <Badge tone="info">{lang('Restoring…', 'Inarejesha…')}</Badge>;
  if ('refused' in outcome)
    return (
      <Badge tone="danger" title={outcome.refused}>
        {outcome.refused}
      </Badge>
    );
  return (
    <Badge tone={outcome.failed ? 'danger' : 'success'} title={outcome.firstError}>
      {countsText(outcome)}
    </Badge>
  );
}

export function RestoreScreen({ timestamp, onBack }: { timestamp: string; onBack: () => void }) {
  const tables = useResource(() => readTables(timestamp), [timestamp]);
  // Kept between renders, since a new run would start with blank outcomes and lose sight of a
  // restore under way. Another timestamp gets a run of its own.
  const run = useMemo(() => createRestoreRun(timestamp), [timestamp]);
  const selection = useSignal<ReadonlySet<string>>(new Set());
  const search = useSignal('');

  const query = search.value.trim().toLowerCase();
  // Looks for the query anywhere in the label, module, raw table name and extra words, so " Risiti
  // " is trimmed and lowered to "risiti" and finds `accounting_documents`. An empty query matches
  // every table.
  const matches = ({ label, module, name }: RestoreTable) =>
    `${label} ${module} ${name} ${SOUGHT_AS[name] ?? ''}`.toLowerCase().includes(query);
  // Taken from the loaded tables and not from the search matches, so "Restore all" includes tables
  // that the search hides. It is empty until the load succeeds, which keeps that button disabled.
  const allNames = tables.data?.map((table) => table.name) ?? [];
  const ticked = selection.value.size;
  // Reading the signals' values during render is what makes the screen follow the run.
  const outcomes = run.outcomes.value;
  const report = run.report.value;
  // One running table, even one started from its own row, holds back both bulk buttons.
  const isRunning = Object.values(outcomes).includes('running');

  const footer = (
    <>
      <Button variant="ghost" onClick={onBack}>
        {lang('← Back', '← Rudi')}
      </Button>
      <Button
        disabled={isRunning || allNames.length === 0}
        onClick={() => run.restoreMany(allNames, lang('all tables', 'majedwali yote'))}
      >
        {lang('Restore all', 'Rejesha yote')}
      </Button>
      <Button
        variant="primary"
        disabled={isRunning || ticked === 0}
        onClick={() => run.restoreMany([...selection.value])}
      >
        {ticked
          ? lang(`Restore ${ticked} selected`, `Rejesha ${ticked} yaliyochaguliwa`)
          : lang('Restore selected', 'Rejesha yaliyochaguliwa')}
      </Button>
    </>
  );

  // Waits only for its own table, so other rows can be started while one is being restored.
  const restoreButton = (table: RestoreTable) => (
    <Button size="small" disabled={outcomes[table.name] === 'running'} onClick={() => run.restoreOne(table)}>
      {WORDS.restore()}
    </Button>
  );

  // The report and the introductory notice share one place. As a bulk restore clears the report
  // when it starts, the introduction is back until the new report arrives.
  const manager = (rows: RestoreTable[]) => (
    <Stack>
      {report ? (
        <Notice id="bkRestoreReport" tone={report.failed ? 'danger' : 'success'} title={report.title}>
          {report.text}
        </Notice>
      ) : (
        <Notice>
          {lang(
            'Rows that were lost or moved to the trash come back. Rows that still exist are skipped and stay as they are.',
            'Rekodi zilizopotea au kuhamishiwa Tupioni zinarudi. Rekodi ambazo bado zipo zinarukwa na kubaki zilivyo.',
          )}{' '}
          {lang(
            'Start again what should go on: recurring invoices, bills and expenses come back paused, planned SMS and posts as drafts, and the automatic SMS and cards of events switched off.',
            'Anzisha tena kinachopaswa kuendelea: ankara, bili na matumizi ya kujirudia hurudi yakiwa yamesitishwa, SMS na machapisho yaliyopangwa kama rasimu, na SMS na kadi za kiotomatiki za matukio zikiwa zimezimwa.',
          )}
        </Notice>
      )}
      <Toolbar
        actions={
          ticked > 0 && <span id="bkSelectedCount">{lang(`${ticked} selected`, `${ticked} yamechaguliwa`)}</span>
        }
      >
        <SearchBox
          value={search.value}
          placeholder={lang('Search tables…', 'Tafuta majedwali…')}
          onInput={(text) => (search.value = text)}
        />
      </Toolbar>
      <Card flush>
        <Table<RestoreTable>
          cards
          rows={rows.filter(matches)}
          rowKey={(table) => table.name}
          selection={selection}
          columns={[
            textColumn(lang('Table', 'Jedwali'), (table) => table.label),
            textColumn(lang('Module', 'Moduli'), (table) => table.module),
            numberColumn(lang('Rows', 'Rekodi'), (table) => table.rowCount),
            { header: lang('Result', 'Matokeo'), cell: (table) => <Outcome outcome={outcomes[table.name]} /> },
            { header: '', align: 'end', cell: restoreButton },
          ]}
          empty={lang('No matches', 'Hakuna kinacholingana')}
        />
      </Card>
    </Stack>
  );

  // The footer stands outside `Loaded`, so the way back works while the tables load and after a
  // failed load.
  return (
    <Dialog
      id="vexla-backup-modal"
      size="large"
      title={lang('Restore from backup', 'Rejesha kutoka nakala')}
      description={lang('Backup of ', 'Nakala ya ') + timestamp}
      footer={footer}
    >
      <Loaded
        resource={tables}
        failed={lang('Could not load backup manifest.', 'Imeshindwa kupakia orodha ya nakala.')}
      >
        {(rows) =>
          rows.length > 0 ? (
            manager(rows)
          ) : (
            <Notice tone="warning">
              {lang(
                'This backup has no per-table data — it may be from an older format. Contact support to restore.',
                'Nakala hii haina data ya majedwali — huenda ni ya muundo wa zamani. Wasiliana na huduma kwa wateja kuirejesha.',
              )}
            </Notice>
          )
        }
      </Loaded>
    </Dialog>
  );
}
