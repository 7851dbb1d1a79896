/*
 * Loads the register of stock movements and holds the wording that the movement list and forms
 * share. The register resource carries the server's policy and the member's permissions besides
 * the movements, and movements narrows it to the list alone. The other functions turn one movement
 * or one step of its trail into text, and cope with fields that aren't filled yet.
 */
import type { Movement, MovementStatus, TrailStep } from '#contract/manufacturing/coffee/movement.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { companyData } from '#core/session/company-data.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { actorName } from '../../history/feed.ts';
import { kgText, plusSign, stageLabel } from '../frame/figures.ts';

export const register = companyData.resource('GET /manufacturing/coffee/movements');

/**
 * Derived from the register, so there is one request behind both. Before the register has data the
 * list is empty.
 */
export const movements = joined([register], () => register.data?.movements ?? []);

export const movementStatuses = vocabulary<MovementStatus>({
  pending_approval: ['Awaiting approval', 'Inasubiri idhini', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  dispatched: ['In transit', 'Njiani', 'highlight'],
  received: ['Received', 'Imepokelewa', 'success'],
  returned: ['Returned', 'Imerudishwa', 'warning'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  cancelled: ['Withdrawn', 'Imeondolewa'],
});

/** The server's usual summaries. Any other is shown as it comes. */
export const stepSummaries = vocabulary({
  Requested: ['Requested', 'Imeombwa'],
  Approved: ['Approved', 'Imeidhinishwa'],
  'Returned to the requester': ['Returned to the requester', 'Imerudishwa kwa aliyeomba'],
  Rejected: ['Rejected', 'Imekataliwa'],
  Withdrawn: ['Withdrawn', 'Imeondolewa'],
  'Weighed out': ['Weighed out', 'Imepimwa kutoka'],
  'Weighed in': ['Weighed in', 'Imepimwa kuingia'],
});

/** Plain characters, since an older machine has no font for pictures. A decision may go either way, so it has none. */
const STEP_ICONS: Partial<Record<string, string>> = { request: '↑', dispatch: '→', receipt: '↓' };

/**
 * A kind without a sign of its own gets a neutral dot, which covers decisions and kinds not known
 * here.
 */
export const stepIcon = ({ kind }: TrailStep) => STEP_ICONS[kind] ?? '•';

/**
 * A net weight of 0 kg is still shown because the test is on the type, while 0 bags are left out.
 */
export const stepQuantity = ({ netKg, bags }: TrailStep) =>
  dotted(typeof netKg === 'number' && kgText(netKg), Boolean(bags) && bags + lang(' bags', ' magunia'));

export function personName(userId: string | undefined): string {
  // A missing id and the id "system" both read as System. When no name is found for a member, the
  // raw id is shown so that the step still points to someone.
  return !userId || userId === 'system' ? lang('System', 'Mfumo') : actorName(userId) || userId;
}

/**
 * The stageLabel field is renamed to stage because it would otherwise hide the imported function
 * of the same name, which is called on it below.
 */
export function goodsText({ stageLabel: stage = '', grade, cropType = '', batch }: Partial<Movement>): string {
  return dotted(stageLabel(stage), grade && lang('Grade ', 'Daraja ') + grade, capitalise(cropType), batch) || '—';
}

/**
 * Each end falls back from the name to the id and then to a dash.
 */
export const routeText = (movement: Movement) =>
  `${movement.fromLocationName || movement.fromLocationId || '—'} → ${movement.toLocationName || movement.toLocationId || '—'}`;

/**
 * Tests for a number instead of truthiness, so that a weighed 0 kg isn't mistaken for a weight not
 * yet taken.
 */
export const kgOrDash = (kg: number | null) => (typeof kg === 'number' ? kgText(kg) : '—');

export const signedKg = (kg: number | null) => plusSign(kg ?? 0) + kgOrDash(kg);

/**
 * Kilograms lost on the way, never negative: a variance of -12 gives 12, while +5 and a missing
 * variance give 0.
 */
export const shortfallOf = ({ varianceKg }: Movement) => Math.max(0, -(varianceKg ?? 0));

export const movementHeads = () => ({
  title: lang('Stock Movement Register', 'Daftari la Uhamishaji wa Bidhaa'),
  reference: lang('Ref', 'Kumb.'),
  goods: lang('Goods', 'Bidhaa'),
  route: lang('From → To', 'Kutoka → Kwenda'),
  requested: lang('Requested', 'Imeombwa'),
  variance: lang('Variance', 'Tofauti'),
  weighedOut: lang('Weighed Out', 'Iliyotoka'),
  weighedIn: lang('Weighed In', 'Iliyoingia'),
});
