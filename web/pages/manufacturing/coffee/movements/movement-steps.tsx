/*
 * Carries out the three things a user can do with one coffee movement: decide on it, withdraw it,
 * or read its trail. Deciding and withdrawing end in the same POST made by decide, the first after
 * a dialog that collects remarks and a weight, the second after a plain confirmation. The trail
 * drawer posts nothing and only turns the movement's own trail into rows. Review and trail both
 * load the team members before building their content, because both show people through
 * personName.
 */
import { signal } from '@preact/signals';
import type { Movement, MovementDecision } from '#contract/manufacturing/coffee/movement.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { AdDrawer } from '#widgets/activity-drawer/activity-drawer.tsx';
import { coffeeFailureText } from '../forms/coffee-form.tsx';
import { kgText } from '../frame/figures.ts';
import { openReview } from '../frame/review-dialog.tsx';
import { seesPrices } from '../frame/works.ts';
import {
  goodsText,
  movementHeads,
  personName,
  routeText,
  stepIcon,
  stepQuantity,
  stepSummaries,
} from './movement-data.ts';

/**
 * approvedKg is optional so that a withdrawal can leave it out. Whatever `said` holds is spread
 * into the body beside movementId and decision.
 */
function decide({ movementId }: Movement, decision: MovementDecision, said: { remarks: string; approvedKg?: number }) {
  return companyData.call('POST /manufacturing/coffee/movements/decide', { body: { movementId, decision, ...said } });
}

export async function reviewMovement(movement: Movement): Promise<void> {
  // Created anew on each call and prefilled with the requested weight, so an edit left in one
  // review does not carry over into the next.
  const approvedKg = signal<number | null>(movement.requestedKg);
  const heads = movementHeads();
  // Must come before openReview: the facts below are built at once and already call personName. A
  // falsy result ends the review without a dialog.
  if (!(await forDialog(teamMembers.load()))) return;
  openReview({
    title: lang('Movement ', 'Uhamishaji ') + movement.movementRef,
    facts: [
      { label: heads.goods, value: goodsText(movement) },
      { label: heads.route, value: routeText(movement) },
      { label: heads.requested, value: dotted(kgText(movement.requestedKg), personName(movement.requestedByUserId)) },
      { label: WORDS.reason(), value: movement.trail[0]?.remarks, wide: true },
    ],
    fields: (
      <NumberField
        nullable
        min={0.01}
        suffix="kg"
        label={lang('Approved kg', 'Kilo zilizoidhinishwa')}
        field={approvedKg}
      />
    ),
    async send(ruling, remarks) {
      // peek reads the weight at the moment of sending, without subscribing. The field may be
      // cleared to null, which goes out as 0. The weight is sent with each ruling, including a
      // return or a rejection.
      const decided = await decide(movement, ruling, { remarks, approvedKg: approvedKg.peek() ?? 0 });
      return decided.ok ? decided : coffeeFailureText(decided);
    },
    success: {
      approved: lang('Movement approved.', 'Uhamishaji umeidhinishwa.'),
      returned: lang('Returned to the requester.', 'Imerudishwa kwa aliyeomba.'),
      rejected: lang('Movement rejected.', 'Uhamishaji umekataliwa.'),
    },
  });
}

export function withdrawMovement(movement: Movement) {
  return runRequest({
    confirm: {
      title: lang('Withdraw this request?', 'Ondoa ombi hili?'),
      message:
        lang('Movement ', 'Uhamishaji ') +
        movement.movementRef +
        lang(
          ' will be cancelled. Nothing has moved, so nothing is reversed.',
          ' utaghairiwa. Hakuna kilichohama, hivyo hakuna kinachorudishwa.',
        ),
      cancelText: lang('Keep it', 'Iache'),
      okText: lang('Yes, withdraw', 'Ndiyo, ondoa'),
    },
    // Wrapped in a function so that the POST starts only when runRequest calls it. The remark is
    // fixed text in the user's language, and no weight goes along.
    request: () =>
      decide(movement, 'cancelled', { remarks: lang('Withdrawn by the requester', 'Imeondolewa na aliyeomba') }),
    success: lang('Request withdrawn.', 'Ombi limeondolewa.'),
    failure: coffeeFailureText,
  });
}

export function openTrail(movement: Movement): Promise<void> {
  const look = { title: movement.movementRef, subtitle: dotted(goodsText(movement), routeText(movement)) };
  // Title and subtitle come from the movement already in hand; only the rows wait for the loader.
  return AdDrawer.openWithLoader(look, async () => {
    await teamMembers.load();
    // A step's value reaches the note only if the user sees prices and valueTzs is neither missing
    // nor zero; otherwise dotted receives a falsy value in its place.
    const rows = movement.trail.map((step) => ({
      icon: stepIcon(step),
      name: stepSummaries.label(step.summary),
      meta: dotted(personName(step.actorUserId), formatDateTime(step.at)),
      note: dotted(
        stepQuantity(step),
        seesPrices() && Boolean(step.valueTzs) && moneyText(step.valueTzs),
        step.remarks,
      ),
    }));
    return succeed({ rows });
  });
}
