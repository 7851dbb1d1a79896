/*
 * Draws the portal's summary tab and its payslip tab from the loaders in portal-data. The summary
 * starts three separate loads, so each figure appears when its own reply arrives and a failure in
 * one leaves the others standing.
 */
import { Banknote, ListChecks, Palmtree } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmployeeFacts } from '../employee-facts.tsx';
import { PayslipList } from '../payslip-list.tsx';
import { netPayText, payPeriod } from '../payslip-model.ts';
import { employerOf, loadLeave, loadPayslips, loadTasks, type PanelProps } from './portal-data.ts';

export function Overview({ me }: PanelProps) {
  // Nothing is sorted here: the first payslip counts as the latest, which relies on the order the
  // server gives.
  const newest = useResource(loadPayslips).data?.[0];
  const balance = useResource(loadLeave).data?.balance;
  // Tasks still to be done are the pending and the started ones. The count stays undefined while
  // loading and becomes 0 only once a list has arrived.
  const openTasks = useResource(() => loadTasks(me)).data?.filter(
    ({ status }) => status === 'pending' || status === 'in_progress',
  );
  return (
    <>
      <KpiStrip>
        <KpiCard
          label={lang('Latest net pay', 'Mshahara wa karibuni')}
          value={netPayText(newest)}
          caption={newest && payPeriod(newest)}
          icon={Banknote}
          tone="success"
        />
        <KpiCard
          label={lang('Annual days left', 'Siku za likizo zilizobaki')}
          value={balance?.remainingAnnual}
          icon={Palmtree}
        />
        <KpiCard
          label={lang('Open tasks', 'Kazi zilizobaki')}
          value={openTasks?.length}
          icon={ListChecks}
          tone="warning"
        />
      </KpiStrip>
      <EmployeeFacts employee={me.employee} managerName={me.managerName} />
    </>
  );
}

/**
 * Hands over the resource itself, not its data, so the list can also tell loading and failure
 * apart from having no payslips.
 */
export function Payslips({ me }: PanelProps) {
  return (
    <>
      <h2>{lang('My payslips', 'Payslip zangu')}</h2>
      <PayslipList source={useResource(loadPayslips)} employee={me.employee} employer={employerOf(me)} />
    </>
  );
}
