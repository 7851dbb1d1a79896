/*
 * Sets up the shared kind screen for harvest intakes, with a status filter and figures for the
 * weight accepted and the deliveries still to be graded.
 */
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { statusFilter } from '#ui/table/list-filters.ts';
import { intakeStatuses } from '../scheme-terms.ts';
import { KindScreen } from './kind-list.tsx';
import { intakeKind, isUngraded, withUnit } from './record-kinds.ts';

/**
 * A void intake adds 0 to the accepted weight whatever it carries: 80 and 40 with a void 25 make
 * 120 kg. The count to grade relies on isUngraded, the same test that offers the Grade and Void
 * buttons, so the card and the buttons always agree.
 */
export function View() {
  return (
    <KindScreen
      kind={intakeKind}
      tab="intakes"
      title={lang('Harvest Intakes', 'Mapokezi ya Mavuno')}
      description={lang(
        'Grade each delivery to take it into stock and settle it.',
        'Panga daraja la kila mzigo ili uingie stoki na ulipwe.',
      )}
      form={{ label: lang('New Intake', 'Pokea Mavuno'), type: 'intake' }}
      figures={(intakes) => [
        {
          label: lang('Accepted weight', 'Uzito uliokubaliwa'),
          value: withUnit(
            sumBy(intakes, ({ status, acceptedWeight }) => (status === 'void' ? 0 : acceptedWeight)),
            'kg',
          ),
          caption: lang('after grading', 'baada ya kupanga daraja'),
        },
        {
          label: lang('To grade', 'Yanasubiri daraja'),
          value: intakes.filter(isUngraded).length,
          caption: lang('not yet in stock', 'hayajaingia stoki'),
          tone: 'warning',
        },
      ]}
      filters={[statusFilter(intakeStatuses.options())]}
      emptyTitle={lang('No intakes yet', 'Bado hakuna mapokezi')}
      empty={lang('Record each delivery as it is weighed.', 'Rekodi kila mzigo unapopimwa.')}
    />
  );
}
