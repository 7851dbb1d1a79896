/*
 * Builds entries of the coffee form table and gives them one way to save, to word failures and to
 * show worked-out hints. An entry made by `coffeeForm` saves through `saveRecord`, which posts the
 * details and has `coffeeFailureText` turn a refusal into a sentence. `Hint` stands apart: the
 * notes of the forms hand it the pieces they worked out, and it joins those that have something to
 * say.
 */
import type { ComponentChildren } from 'preact';
import { detailNumber, type Details } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { type Joined, joined } from '#core/requests/joined.ts';
import type { Failure } from '#core/requests/request.ts';
import { actionFailureText, postAction } from '#features/manufacturing-records/action-data.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import type { PlainForm } from '../../forms/plain-form.ts';
import { typeName } from '../frame/chain-words.ts';
import { kgText } from '../frame/figures.ts';
import { hasPicture, StageArt } from '../frame/stage-art.tsx';
import { settingsStore } from '../frame/works.ts';

export function coffeeFailureText(failure: Failure): string {
  // Both weights are worded before it is known whether the failure carries them. The stock
  // sentence that uses them is added only when `held` is in its data; otherwise that code is left
  // to `actionFailureText`.
  const [needed, held] = ['needed', 'held'].map((key) => kgText(detailNumber(failure.data, key)));
  return actionFailureText(failure, {
    role_required: lang('Your role does not allow this.', 'Jukumu lako haliruhusu hili.'),
    location_not_allowed: lang('Your role does not work at this location.', 'Jukumu lako halifanyi kazi eneo hili.'),
    step_switched_off: lang('This step is switched off for your value chain.', 'Hatua hii imezimwa kwenye upeo wako.'),
    ...('held' in failure.data && {
      insufficient_stock: lang(
        `Not enough coffee: this takes ${needed}, and only ${held} are held.`,
        `Kahawa haitoshi: zinahitajika ${needed}, zilizopo ni ${held}.`,
      ),
    }),
    output_above_input: lang(
      'The weight out cannot be more than the weight in.',
      'Uzito uliotoka hauwezi kuzidi ulioingia.',
    ),
    no_consignment: lang('This batch holds no coffee on consignment.', 'Kundi hili halina kahawa ya amana.'),
    nothing_to_pay: lang(
      'The costs and the margin leave nothing for the growers.',
      'Gharama na faida haziachi kitu kwa wakulima.',
    ),
    above_liability: lang('That is more than this driver owes.', 'Ni zaidi ya anachodaiwa dereva huyu.'),
    release_not_found: lang('Choose one of the release orders.', 'Chagua mojawapo ya oda za kutoa.'),
    remarks_required: lang('A remark is required.', 'Maelezo yanahitajika.'),
    movement_not_found: lang('Movement not found.', 'Uhamishaji haujapatikana.'),
    invalid_status: lang('This movement has already moved on.', 'Uhamishaji huu umeshasonga mbele.'),
    approval_limit_exceeded: lang('That is above your approval ceiling.', 'Ni zaidi ya kikomo chako cha idhini.'),
    above_requested: lang('That is more than was asked for.', 'Ni zaidi ya kilichoombwa.'),
    above_approved: lang('That is more than was approved.', 'Ni zaidi ya kilichoidhinishwa.'),
  });
}

export async function saveRecord(type: string, details: Details) {
  const saved = await postAction(type, details);
  // A string means failure and is ready to show; success keeps the whole answer of the post.
  return saved.ok ? saved : coffeeFailureText(saved);
}

/**
 * `fields` is the one part a caller must bring; the rest have a default or may be left out.
 */
type OwnParts = Partial<PlainForm> & Pick<PlainForm, 'fields'>;

/** An entry of the form table. It waits for the settings, whose rules its hints follow, and for its own lists. */
export function coffeeForm(type: string, lists: Joined<unknown>[], own: OwnParts): Record<string, PlainForm> {
  // An object of one key, to be spread into a table. `own` comes last and wins over the defaults,
  // even with an explicit `undefined`: the parchment intake drops its picture that way.
  return {
    [type]: {
      title: () => typeName(type),
      needs: joined([settingsStore.resource, ...lists], () => true),
      Art: hasPicture(type) ? () => <StageArt id={type} /> : undefined,
      save: (details) => saveRecord(type, details),
      ...own,
    },
  };
}

/**
 * Chooses the separator: 'A.' then 'B' reads "A. B", while 'A' then 'B' reads "A · B". An element
 * is not a string, so a dot follows it.
 */
const isSentence = (piece: ComponentChildren) => typeof piece === 'string' && piece.endsWith('.');

/** What is worked out from a form, on one line. Nothing while there is nothing to say. */
export function Hint({ id, tone = 'neutral', pieces }: { id?: string; tone?: Tone; pieces: ComponentChildren[] }) {
  // Gaps go before the joining, so callers can write `kg > 0 && …` and no separator is left beside
  // a missing piece.
  const said = pieces.filter(Boolean);
  if (said.length === 0) return null;
  return (
    <Notice id={id} tone={tone}>
      {said.flatMap((piece, index) => (index > 0 ? [isSentence(said[index - 1]) ? ' ' : ' · ', piece] : [piece]))}
    </Notice>
  );
}
