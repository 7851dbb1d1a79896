import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openStatutoryRates } from './statutory-rates-dialog.tsx';

const LEVIED_FROM_EMPLOYEES = 10;

interface LevyNoticeProps {
  peoplePaid: number;
  levy: number | undefined;
  /** A draft keeps its rates, so only another run would leave the levy out. */
  isDraft?: boolean;
}

/** HR does not know of everybody who counts towards the ten, so the company decides. */
export function LevyNotice({ peoplePaid, levy = 0, isDraft }: LevyNoticeProps) {
  if (peoplePaid === 0 || peoplePaid >= LEVIED_FROM_EMPLOYEES || levy <= 0) return null;
  return (
    <Notice
      actions={
        <Button variant="link" size="small" onClick={openStatutoryRates}>
          {lang('Statutory Rates', 'Viwango vya Kisheria')}
        </Button>
      }
    >
      {lang(
        'Fewer than ten employees? Then no SDL is due: set its rate to 0',
        'Mna wafanyakazi chini ya kumi? Basi hamdaiwi SDL: weka kiwango chake kuwa 0',
      )}
      {isDraft ? lang(' and prepare this run again.', ', kisha andaa mishahara hii upya.') : '.'}
    </Notice>
  );
}
