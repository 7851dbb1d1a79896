import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openStatutoryRates } from './statutory-rates-dialog.tsx';

const LEVIED_FROM_EMPLOYEES = 10;

interface LevyNoticeProps {
  peoplePaid: number;
  levy: number | undefined;
  /** Its rates stay as they are, so only another run would leave the levy out. */
  isPrepared?: boolean;
}

/** HR does not know of everybody who counts towards the ten, so the company decides. */
export function LevyNotice({ peoplePaid, levy = 0, isPrepared }: LevyNoticeProps) {
  if (peoplePaid === 0 || peoplePaid >= LEVIED_FROM_EMPLOYEES || levy <= 0) return null;
  const amount = formatMoney(levy);
  const rule = lang(
    `The skills levy (SDL) of ${amount} is due only from ten employees on, part-time and casual staff included: if you have fewer, set its rate to 0`,
    `Tozo ya kuendeleza ujuzi (SDL) ya ${amount} hulipwa tu mkiwa na wafanyakazi 10 au zaidi, wakiwemo wa muda mfupi na vibarua: kama ni wachache zaidi, weka kiwango chake kuwa 0`,
  );
  return (
    <Notice
      actions={
        <Button variant="link" size="small" onClick={openStatutoryRates}>
          {lang('Statutory Rates', 'Viwango vya Kisheria')}
        </Button>
      }
    >
      {rule + (isPrepared ? lang(' and prepare this run again.', ' kisha andaa mishahara hii upya.') : '.')}
    </Notice>
  );
}
