import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { CRUSHING_TYPES, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { outputsOf } from '#contract/manufacturing/crushing/stock-position.ts';
import { detailNames } from '#contract/manufacturing/detail-names.ts';
import { MAX_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { dayOf } from '../action-books.ts';
import { defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { crushingSettings } from './crushing-rights.ts';

const HAS_UNIT = /\((t|kg|L|TZS|hrs)\)$/;

/** A record that is saved or corrected while its switch is on waits for a decision. */
const awaitingApproval = (setting: 'ticketApprovalRequired' | 'cardApprovalRequired') => (context: MemberContext) =>
  crushingSettings(context)[setting] ? { certificationStatus: 'pending' } : {};

function checkFigures(details: Details): void {
  for (const key of Object.keys(details).filter((other) => HAS_UNIT.test(other))) {
    const figure = detailNumber(details, key);
    if (figure >= 0 && figure <= MAX_AMOUNT) continue;
    const [name, jina] = detailNames(key);
    refuse(
      400,
      'invalid_number',
      [`${name} is out of range.`, `Namba ya “${jina}” haiko ndani ya kiwango kinachokubalika.`],
      {
        field: key,
      },
    );
  }
}

defineActionRules(CRUSHING_TYPES, { check: checkFigures, apply: (_context, action) => void dayOf(action) });

defineActionRules(TYPE.ticket, { complete: awaitingApproval('ticketApprovalRequired') });

defineActionRules(TYPE.card, {
  check: (details) => void requireText(details, 'Equipment'),
  complete: awaitingApproval('cardApprovalRequired'),
});

defineActionRules(TYPE.run, {
  check(details) {
    const [input, output] = [detailNumber(details, 'Input (t)'), sumBy(outputsOf(details), ({ tonnes }) => tonnes)];
    if (input + output === 0)
      refuse(400, 'run_is_empty', ['Enter what went in or what came out.', 'Andika kilichoingia au kilichotoka.']);
    if (input > 0 && roundMoney(output) > roundMoney(input)) {
      refuse(400, 'output_above_input', [
        'More cannot come out than went in.',
        'Kilichotoka hakiwezi kuzidi kilichoingia.',
      ]);
    }
  },
});

defineActionRules([TYPE.mix, TYPE.move], {
  check(details) {
    requireText(details, 'Product');
    requirePositive(details, 'Quantity (t)');
  },
});

defineActionRules(TYPE.move, {
  check(details) {
    if (requireText(details, 'From location') === detailText(details, 'To location')) {
      refuse(400, 'same_location', ['Choose two different locations.', 'Chagua maeneo mawili tofauti.']);
    }
  },
});
