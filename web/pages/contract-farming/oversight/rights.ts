import { actingRole, type FarmingPermission, holdsPermission, reachOf } from '#contract/farming/roles.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { farmBlob } from '../store/farm-store.ts';

/** The role in which the member approves. What else they may do is for `may` to say. */
export const actorRole = () => actingRole(actor.value ?? {});

export const may = (word: FarmingPermission) => holdsPermission(farmBlob().security, actor.value ?? {}, word);

export const mayPay = () => may('payment.approve');

/** What the button of an unpaid cost does for whoever presses it: only some may pay, the others ask for it. */
export const payLabel = () => (mayPay() ? lang('Pay', 'Lipa') : lang('Request payment', 'Omba malipo'));

const reach = () => reachOf(farmBlob().security, actor.value ?? {});

/** Activities and work, unless a permission keeps them back. Executives and members without a role only look on. */
export const mayWork = () => reach() !== 'nothing';

/** Farms, people, money and all else that is no work. */
export const mayKeepRecords = () => reach() === 'all';

/** For what only those may do who keep the farms' records. */
export const kept = <Offer>(offer: Offer): Offer | false => mayKeepRecords() && offer;

export const hasNoRole = () => !mayWork() && !may('audit.view_all');

export function roleRefusal(): string {
  if (hasNoRole()) {
    return lang(
      'You have no farming role yet, so you can change nothing here. The owner or an administrator can give you one in Farming → Settings.',
      'Bado huna jukumu la kilimo, hivyo huwezi kubadilisha chochote hapa. Mmiliki au msimamizi anaweza kukupa kwenye Kilimo → Mipangilio.',
    );
  }
  return lang('Your farming role does not allow this.', 'Jukumu lako la kilimo halikuruhusu kufanya hivi.');
}
