/*
 * Posts a second intake action under the same reference with the weight negated, behind a
 * confirmation marked as dangerous, so a void is a counter-entry and not a deletion.
 */
import { detail, type Intake } from '#contract/farming/scheme.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { farmerShown, idOfIntake, referenceTo } from '../scheme-data.ts';

/** Takes back a delivery that was typed wrong, as one of less than nothing. */
export function voidIntake(intake: Intake): Promise<boolean> {
  const id = idOfIntake(intake);
  // A gross weight of 120 goes out as '-120'. The weight on the record wins, and the text in the
  // details is read only when that is null or undefined.
  const details = {
    'Intake reference': id,
    Farmer: referenceTo(intake),
    Crop: intake.crop || detail(intake, 'Crop'),
    'Gross weight': String(-(intake.grossWeight ?? Number(detail(intake, 'Gross weight')))),
  };
  return runRequest({
    confirm: {
      message: lang(`Void ${id} of ${farmerShown(intake)}?`, `Batilisha ${id} ya ${farmerShown(intake)}?`),
      danger: true,
    },
    request: () =>
      companyData.call('POST /contract-farming/actions', {
        body: { actionType: 'intake', actorUserId: actingUserId(), details },
      }),
    success: lang('Intake voided.', 'Mapokezi yamebatilishwa.'),
  });
}
