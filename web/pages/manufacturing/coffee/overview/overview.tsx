/*
 * Renders the coffee overview screen: the role's KPI dashboard, then a pipeline strip and a
 * certification queue where they apply. View keeps the KPI data fresh and holds the body back
 * until the settings have loaded, since the scope checks below depend on them. Dashboard then
 * reads the role and its preset and hands the log records down. The pipeline appears only for
 * users without a role, the queue only for those who certify, and both need the coffee log to have
 * data.
 */
import { Plus } from 'lucide-preact';
import { unitName } from '#contract/company/scope-units.ts';
import { type ManufacturingAction, subjectOf } from '#contract/manufacturing/action.ts';
import { batchOf, CERTIFIABLE_TYPES, isUnitOn, phaseOf, PIPELINE } from '#contract/manufacturing/coffee/chain.ts';
import { awaitsDecision, certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { allBranches } from '../../frame/records-place.ts';
import { CertificationQueue } from '../../shared-mode/certification-queue.tsx';
import { PipelineStrip } from '../../shared-mode/pipeline-strip.tsx';
import { RoleDashboard } from '../../shared-mode/role-dashboard.tsx';
import { PHASE_NAMES, typeName } from '../frame/chain-words.ts';
import { coffeeLog } from '../frame/coffee-log.ts';
import { ofType, type Records } from '../frame/figures.ts';
import { StageArt } from '../frame/stage-art.tsx';
import { HEADS } from '../frame/terms.ts';
import { roles, settings, settingsStore } from '../frame/works.ts';
import { reviewAction } from '../records/certify.ts';
import { batchColumn } from '../records/record-panel.tsx';
import { kpiContext, kpisInScope, presetInForce } from './kpis.ts';

function Pipeline({ records }: { records: Records }) {
  const phases = PIPELINE.filter((phase) => isUnitOn(settings(), phase));
  const [first, last] = [phases[0], phases.at(-1)];
  // With all phases switched off there is no first or last one to name, so the whole card is left
  // out. The check also lets both index PHASE_NAMES below without being undefined.
  if (!first || !last) return null;
  // Groups all records by phase, including phases that are off; those groups are never read. A
  // phase without records has no group, hence the fallback to 0 in the steps.
  const byPhase = Map.groupBy(records, ({ actionType }) => phaseOf(actionType));
  // The full title needs every phase to be on. Otherwise it names the first and last phase still
  // on, even if one between them is off.
  const title =
    phases.length === PIPELINE.length
      ? lang('Pipeline — Cherry to Cup', 'Mnyororo — Cherry hadi Kikombe')
      : lang('Pipeline — ', 'Mnyororo — ') +
        lang(...PHASE_NAMES[first]) +
        lang(' to ', ' hadi ') +
        lang(...PHASE_NAMES[last]);
  const steps = phases.map((id) => ({
    name: lang(...unitName({ id, label: PHASE_NAMES[id] }, settings())),
    picture: <StageArt id={id} />,
    count: byPhase.get(id)?.length ?? 0,
  }));
  return (
    <Card title={title} description={lang('Records at each stage', 'Rekodi katika kila hatua')}>
      <PipelineStrip
        steps={steps}
        empty={lang(
          'Record the first delivery to see the value chain fill in.',
          'Rekodi mzigo wa kwanza kuona mnyororo ukijaa.',
        )}
      />
    </Card>
  );
}

function stageCell(report: ManufacturingAction) {
  // The subject is shown only when it differs from the batch, which already has its own column
  // beside this cell.
  const subject = subjectOf({ details: report.details });
  return (
    <Row wrap={false}>
      <StageArt id={report.actionType} />
      <span>
        {typeName(report.actionType)}
        {subject && subject !== batchOf(report.details) && `: ${subject}`}
        {certificationOf(report) === 'returned' && <Text tone="warning"> ({lang('returned', 'imerudishwa')})</Text>}
      </span>
    </Row>
  );
}

/** Whatever the scope: a stage that was switched off must not hide what still waits. */
function Queue({ records }: { records: Records }) {
  // Narrows the records by type and open decision alone and does not consult the settings. Each
  // row offers one action, built by reviewAction.
  return (
    <CertificationQueue
      records={ofType(records, ...CERTIFIABLE_TYPES).filter(awaitsDecision)}
      columns={[{ header: HEADS.stage(), phone: 'title', cell: stageCell }, batchColumn()]}
      decisions={(report) => [reviewAction(report)]}
    />
  );
}

function Dashboard() {
  const { role, seesPrices, certifies, isSuspended } = roles.access.value;
  const { kpis, flows } = presetInForce();
  const records = coffeeLog.data;
  // flowAction can give a falsy result; `action &&` passes that through, so only real actions
  // receive the icon.
  const quickActions = flows
    .map((flow) => flowAction(flow, typeName(flow)))
    .map((action) => action && { ...action, icon: Plus });
  // The empty text has three cases: a suspended role is told so, another role without KPIs learns
  // that none are set, and an account without a role gets no text.
  return (
    <>
      <RoleDashboard
        source={kpiContext}
        kpis={kpisInScope(kpis)}
        seesPrices={seesPrices}
        quickActions={quickActions}
        empty={
          isSuspended
            ? lang(
                'Your role is suspended. Ask an administrator.',
                'Jukumu lako limesimamishwa. Wasiliana na msimamizi.',
              )
            : role && lang('No KPIs set for this role yet.', 'Hakuna KPI zilizowekwa kwa jukumu hili bado.')
        }
      />
      {records && !role && <Pipeline records={records} />}
      {records && certifies && <Queue records={records} />}
    </>
  );
}

export function View() {
  // Called in View, not in Dashboard, so refreshing does not depend on the settings being loaded.
  useFresh(kpiContext, 30_000);
  const { role } = roles.access.value;
  // The title is the role's label, or the general overview word without a role. If loading the
  // settings failed, Loaded is not mounted and only the screen's heading remains.
  return (
    <Screen title={role ? roles.labelOf(role) : WORDS.overview()} description={allBranches()}>
      {settingsStore.resource.state.value.status !== 'failed' && (
        <Loaded resource={settingsStore.resource}>{() => <Dashboard />}</Loaded>
      )}
    </Screen>
  );
}
