/*
 * Shows the field visits through the shared KindScreen, with a form for a new one. The figures
 * callback gets the visits from KindScreen: the first figure is their number, and the second
 * counts those that isOverdue picks out, so an overdue visit is counted in both.
 */
import { lang } from '#core/language.ts';
import { KindScreen } from './kind-list.tsx';
import { isOverdue, visitKind } from './record-kinds.ts';

export function View() {
  return (
    <KindScreen
      kind={visitKind}
      tab="visits"
      title={lang('Field Visits', 'Ziara')}
      description={lang('Open a visit for details.', 'Fungua ziara uone maelezo yake.')}
      form={{ label: lang('New Visit', 'Ziara Mpya'), type: 'visit' }}
      figures={(visits) => [
        {
          label: lang('Visits', 'Ziara'),
          value: visits.length,
          caption: lang('recorded inspections', 'ukaguzi uliorekodiwa'),
        },
        {
          label: lang('Overdue follow-ups', 'Ufuatiliaji uliochelewa'),
          value: visits.filter(isOverdue).length,
          caption: lang('need attention', 'unahitaji hatua'),
          tone: 'warning',
        },
      ]}
      emptyTitle={lang('No field visits recorded yet', 'Bado hakuna ziara zilizorekodiwa')}
      empty={lang('Use + New Visit to add one.', 'Tumia + Ziara Mpya kuongeza.')}
    />
  );
}
