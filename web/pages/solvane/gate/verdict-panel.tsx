/*
 * Shows the outcome of a card check at the gate and offers the buttons that let people in. A
 * verdict picks its label and tone from one vocabulary; a full report also brings the card's
 * details, its latest check-ins and the admit buttons. Nothing is recorded here: the chosen number
 * of people and the override flag go to the onAdmit callback. The parent then passes in the next
 * verdict.
 */
import { useSignal } from '@preact/signals';
import type { GateReport } from '#contract/solvane/card.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatTime } from '#core/time/dates.ts';
import { cardTypeLook } from '#features/event-cards/card-face.tsx';
import { Button } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The ceiling for a family card with nobody left, where the remaining count can no longer serve as
 * the limit.
 */
const MOST_AT_ONCE = 2000;

const verdicts = vocabulary({
  checking: ['Checking…', 'Inakagua…', 'neutral'],
  admit: ['Valid card', 'Kadi ni halali', 'success'],
  partial: ['Partly used', 'Imetumika sehemu', 'warning'],
  used: ['Already used', 'Imeshatumika', 'danger'],
  no_card: ['This card admits nobody yet', 'Kadi hii bado haimruhusu mtu', 'danger'],
  not_found: ['Card not found', 'Kadi haikupatikana', 'danger'],
  no_roster: [
    'No card list on this device. Connect once to download it.',
    'Kifaa hiki hakina orodha ya kadi. Unganisha mtandao mara moja kuipakua.',
    'warning',
  ],
  forged: ['Forged card', 'Kadi ya kughushi', 'danger'],
  admitted: ['Admitted — recorded', 'Ameruhusiwa — imeandikwa', 'success'],
  queued: ['Admitted — will sync when online', 'Ameruhusiwa — itasawazishwa mtandao ukirudi', 'success'],
});

/**
 * The three added results carry no counts, which is how the panel tells them from a report.
 */
export type Verdict = GateReport | { result: 'checking' | 'admitted' | 'queued' };

interface AdmitProps {
  report: GateReport;
  onAdmit: (persons: number, isOverride: boolean) => Promise<void>;
}

function AdmitButtons({ report: { card, remainingPersons: left }, onAdmit }: AdmitProps) {
  const count = useSignal<number | null>(1);
  const { running, run } = useSingleRun();
  // With nobody left, any admission goes beyond the card, so the buttons turn to the danger look
  // and onAdmit receives true.
  const isOverride = left === 0;
  const mainLook = isOverride ? 'danger' : 'primary';
  const admitButton = (label: string, admit: () => unknown, isMain = true) => (
    <Button size="large" disabled={running} variant={isMain ? mainLook : 'secondary'} onClick={() => run(admit)}>
      {label}
    </Button>
  );
  const anyway = lang('Admit anyway', 'Ruhusu hata hivyo');

  function admitFamily() {
    const persons = Math.round(count.value ?? 0);
    // With 3 left, 1 to 3 pass and 4 is refused. With 0 left, `||` moves on to the ceiling, so 1
    // to 2000 pass as an override. An emptied field counts as 0 and is refused.
    if (persons >= 1 && persons <= (left || MOST_AT_ONCE)) return onAdmit(persons, isOverride);
    return toast(lang(`Not a valid number — ${left} left`, `Idadi si sahihi — bado ${left}`), 'error');
  }

  if (card?.kind === 'family') {
    return (
      <Row justify="center" align="end">
        <NumberField
          label={lang('People going in', 'Wanaoingia sasa')}
          nullable
          value={count.value}
          onChange={(typed) => (count.value = typed)}
        />
        {admitButton(isOverride ? anyway : lang('Admit', 'Ruhusu'), admitFamily)}
      </Row>
    );
  }
  // With 4 left there are two buttons, a main "Admit 4" and a secondary "Admit 1". With 1 left
  // there is just "Admit 1" as the main one, and with 0 it reads "Admit anyway".
  return (
    <Row justify="center">
      {left > 1 && admitButton(lang(`Admit ${left}`, `Ruhusu ${left}`), () => onAdmit(left, false))}
      {admitButton(isOverride ? anyway : lang('Admit 1', 'Ruhusu 1'), () => onAdmit(1, isOverride), left <= 1)}
    </Row>
  );
}

/**
 * Without a card there is nothing to admit, so the buttons vanish with the details. A forged
 * result keeps the details but loses the buttons, so it cannot be overridden from here.
 */
function CardDetails(props: AdmitProps) {
  const { card, admittedPersons, allowedPersons, checkins = [], offline, result } = props.report;
  if (!card) return null;
  return (
    <>
      <h3>{card.displayName}</h3>
      <p>
        {dotted(
          card.shortNo ? `No ${card.shortNo}` : '',
          card.cardNumberDisplay,
          cardTypeLook(card).label,
          card.holderName,
        )}
      </p>
      <p>
        {dotted(
          `${lang('In', 'Wameingia')} ${admittedPersons}/${allowedPersons}`,
          offline && lang('from this device’s list', 'kwa orodha ya kifaa hiki'),
        )}
      </p>
      {checkins.slice(-3).map(({ scannedAt, persons, deviceLabel }) => (
        <small>{dotted(formatTime(scannedAt), `+${persons}`, deviceLabel)}</small>
      ))}
      {result !== 'forged' && <AdmitButtons {...props} />}
    </>
  );
}

/**
 * The `in` test narrows the type as well: CardDetails needs a report, and the passing states show
 * their heading alone.
 */
export function VerdictPanel({ verdict, onAdmit }: Pick<AdmitProps, 'onAdmit'> & { verdict: Verdict }) {
  const { label, tone } = verdicts.look(verdict.result);
  return (
    <section class="gate-verdict" data-tone={tone}>
      <h2 aria-live="polite">{label}</h2>
      {'allowedPersons' in verdict && <CardDetails report={verdict} onAdmit={onAdmit} />}
    </section>
  );
}
