import { actingRole, type FarmingPermission, holdsPermission } from '#contract/farming/roles.ts';
import { actor } from '#core/session/session-store.ts';
import { farmBlob } from '../store/farm-store.ts';

/** The role in which the member approves. What else they may do is for `may` to say. */
export const actorRole = () => actingRole(actor.value ?? {});

export const may = (word: FarmingPermission) => holdsPermission(farmBlob().security, actor.value ?? {}, word);

export const mayPay = () => may('payment.approve');
