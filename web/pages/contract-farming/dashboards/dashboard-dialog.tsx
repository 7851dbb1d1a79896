/*
 * Opens the dashboard of one record in a dialog, with its actions, figures, lists and edit panel.
 * `openDashboardDialog` finds the dashboard by kind, waits for its content to load and only then
 * shows `DashboardView`. The `open` function it is given travels down to the actions and to each
 * link in a list, so that these can lead on to other records.
 */
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may, mayKeepRecords, mayPay } from '../oversight/rights.ts';
import { DASHBOARDS, loadContent } from './dashboard-content.ts';
import { type Cell, cellText, type Dashboard, type DashboardContent } from './dashboard.ts';
import { EditPanel } from './edit-panel.tsx';

type Open = (kind: string, id: string) => unknown;

interface DashboardProps {
  dashboard: Dashboard;
  id: string;
  /** Follows a link to another record. */
  open: Open;
}

function CellView({ cell, open }: { cell: Cell; open: Open }) {
  // Has to come first: an empty text would otherwise be returned as it is by the next step and
  // leave a blank cell.
  if (!cellText(cell)) return '—';
  if (typeof cell !== 'object') return cell;
  return (
    <Button variant="link" onClick={() => open(cell.kind, cell.id)}>
      {cell.label}
    </Button>
  );
}

/**
 * `rows` holds functions, not finished cells: a row is worked out when it is drawn, and again for
 * each of its columns. The position in the list serves as the key, since a row brings no id.
 */
function Section({ title, rows, columns, open }: DashboardContent['sections'][number] & { open: Open }) {
  return (
    <RecordList<{ cells: () => Cell[]; place: number }>
      heading={<h3>{title}</h3>}
      label={title}
      search={false}
      source={rows.map((cells, place) => ({ cells, place }))}
      rowKey={({ place }) => String(place)}
      columns={columns.map(({ header, isFigure }, column) => ({
        header,
        align: isFigure ? 'end' : 'start',
        cell: ({ cells }) => <CellView cell={cells()[column]} open={open} />,
      }))}
      empty={lang('No records yet.', 'Bado hakuna rekodi.')}
    />
  );
}

const notFound = () => lang('Not found.', 'Haikupatikana.');

function DashboardView({ dashboard, id, open }: DashboardProps) {
  // Worked out again at each render and not handed over from `loadContent`, so a record that has
  // gone in the meantime shows the not-found text.
  const content = dashboard.contentOf(id);
  if (!content) {
    return (
      <Dialog title={dashboard.entityType}>
        <EmptyState>{notFound()}</EmptyState>
      </Dialog>
    );
  }
  const { title, subtitle, tiles, sections, actions } = content;
  // An action that pays is offered to those who may pay and to those who may only request a
  // payment. Actions without `pays` are offered whatever the rights.
  const offered = actions.filter(({ pays }) => !pays || mayPay() || may('payment.request'));
  // The print module is fetched at the press, so opening a dashboard does not wait for it.
  const print = async () => (await import('./print-entity.tsx')).printRecord(dashboard.entityType, id);
  return (
    <Dialog class="fm-dash" size="large" title={title} description={subtitle}>
      <ActionButtons
        actions={[
          ...offered.map(({ label, run }) => ({ label, run: () => run(open) })),
          dashboard.paper && { label: WORDS.print(), run: print },
        ]}
      />
      <KpiStrip compact>
        {tiles.map((tile) => (
          <KpiCard {...tile} />
        ))}
      </KpiStrip>
      {sections.map((section) => (
        <Section {...section} open={open} />
      ))}
      {dashboard.edit.length > 0 && mayKeepRecords() && (
        <Card title={WORDS.edit()}>
          <EditPanel dashboard={dashboard} id={id} content={content} />
        </Card>
      )}
    </Dialog>
  );
}

export async function openDashboardDialog(kind: string, id: string, open: Open): Promise<void> {
  const dashboard = DASHBOARDS.get(kind);
  if (!dashboard)
    return toast(lang(`Dashboard not yet available for ${kind}.`, `Dashibodi ya ${kind} bado haipo.`), 'info');
  // `loadContent` has already shown a message when it returns nothing, so the dialog is simply
  // left out.
  if (!(await forDialog(loadContent(dashboard, id)))) return;
  void openDialog(() => <DashboardView dashboard={dashboard} id={id} open={open} />);
}
