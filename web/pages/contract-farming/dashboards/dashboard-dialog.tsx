import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openPayKibarua } from '../manage/open.ts';
import { openAuditDrawer } from '../oversight/audit-drawer.tsx';
import { may, mayKeepRecords, mayPay } from '../oversight/rights.ts';
import {
  DASHBOARD_SPECS,
  type DashboardContent,
  dashboardContent,
  liveRecord,
  loadRecord,
} from './dashboard-content.ts';
import { dashboardScope } from './dashboard-scope.ts';
import type { DashboardSpec } from './dashboard-specs.ts';
import { EditPanel } from './edit-panel.tsx';
import type { FunctionTable } from './expressions/compile.ts';
import { runAction } from './expressions/evaluate.ts';
import { type DashboardLink, textOf } from './expressions/values.ts';

type Open = (kind: string, id: string) => unknown;

interface DashboardProps {
  spec: DashboardSpec;
  id: string;
  /** Follows a link to another record. */
  open: Open;
}

function actionTable({ spec, open }: DashboardProps): FunctionTable {
  const print = async (id: string) => (await import('./print-entity.tsx')).printRecord(spec.entityType, id);
  return new Map<string, (...values: unknown[]) => unknown>([
    ['fmOpenDashboard', (kind, id) => open(textOf(kind), textOf(id))],
    ['fmOpenAuditDrawer', (kind, id) => openAuditDrawer(textOf(kind), textOf(id))],
    ['fmPayKibarua', (id) => openPayKibarua(textOf(id))],
    ['fmPrintEntity', (id) => print(textOf(id))],
  ]);
}

function Cell({ parts, open }: { parts: (string | DashboardLink)[]; open: Open }) {
  if (!parts.some(Boolean)) return '—';
  return (
    <span>
      {parts.map((part) =>
        typeof part === 'string' ? (
          part
        ) : (
          <Button variant="link" onClick={() => open(part.kind, part.id)}>
            {part.label}
          </Button>
        ),
      )}
    </span>
  );
}

function Section({ title, rows, columns, open }: DashboardContent['sections'][number] & { open: Open }) {
  return (
    <RecordList<{ row: unknown; place: number }>
      heading={<h3>{title}</h3>}
      label={title}
      search={false}
      source={rows.map((row, place) => ({ row, place }))}
      rowKey={({ place }) => String(place)}
      columns={columns.map(({ header, fill, isFigure }) => ({
        header,
        align: isFigure ? 'end' : 'start',
        cell: ({ row }) => <Cell parts={fill(row)} open={open} />,
      }))}
      empty={lang('No records yet.', 'Bado hakuna rekodi.')}
    />
  );
}

const notFound = () => lang('Not found.', 'Haikupatikana.');

function Dashboard(props: DashboardProps) {
  const { spec, id, open } = props;
  const record = liveRecord(spec, id);
  if (!record) {
    return (
      <Dialog title={spec.entityType}>
        <EmptyState>{notFound()}</EmptyState>
      </Dialog>
    );
  }
  const { title, subtitle, tiles, sections } = dashboardContent(spec, record);
  const action = (label: string, expression: string) => ({
    label,
    run: () => runAction(expression, actionTable(props), dashboardScope(record)),
  });
  const offered = (spec.actions ?? []).filter(
    ({ actionExpr }) => !actionExpr.startsWith('fmPay') || mayPay() || may('payment.request'),
  );
  const actions = offered.map(({ label, actionExpr }) => action(lang(...label), actionExpr));
  return (
    <Dialog class="fm-dash" size="large" title={title} description={subtitle}>
      <ActionButtons actions={[...actions, spec.printSpec && action(WORDS.print(), 'fmPrintEntity(e.id)')]} />
      <KpiStrip compact>
        {tiles.map((tile) => (
          <KpiCard {...tile} />
        ))}
      </KpiStrip>
      {sections.map((section) => (
        <Section {...section} open={open} />
      ))}
      {spec.edit.length > 0 && mayKeepRecords() && (
        <Card title={WORDS.edit()}>
          <EditPanel spec={spec} record={record} />
        </Card>
      )}
    </Dialog>
  );
}

export async function openDashboardDialog(kind: string, id: string, open: Open): Promise<void> {
  const spec = DASHBOARD_SPECS.get(kind);
  if (!spec) return toast(lang(`Dashboard not yet available for ${kind}.`, `Dashibodi ya ${kind} bado haipo.`), 'info');
  if (!(await loadRecord(spec, id))) return;
  void openDialog(() => <Dashboard spec={spec} id={id} open={open} />);
}
