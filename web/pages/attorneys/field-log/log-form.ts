/*
 * Holds the values of a work log and the steps around them: checking, saving, and filling from
 * dictation. `logErrors` states the rules that `saveLog` relies on, so it has to pass first. On
 * saving, the files go up before the activity is posted, because the activity carries their ids.
 * Dictated fields come in through `mergeAiFields` as a partial set of the same values.
 */
import type { DictatedFields } from '#contract/attorneys/field-log/field-log.ts';
import { instantOf } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import type { FormErrors } from '#ui/form/use-form.ts';
import { heard } from '../dictation/filled-fields.ts';
import { firm, matters } from '../firm-data.ts';
import { textsToSend } from '../form-values.ts';
import { clientsById } from '../labels/record-names.ts';
import { uploadFiles } from './case-files.tsx';
import type { LogDraft } from './draft-rules.ts';

export interface LogValues extends LogDraft {
  workFor: 'client' | 'firm';
  taskId: string;
  files: File[];
  geo: { lat: number; lng: number } | undefined;
}

/**
 * A rule that holds yields false, which stands for no error. Minutes may be blank or up to five
 * digits, so '90' passes and '1.5' or '-5' does not. Either a client or a case is enough for
 * client work, but files need a case.
 */
export function logErrors({ workFor, clientId, matterId, minutes, files }: LogValues): FormErrors<LogValues> {
  const isForClient = workFor === 'client';
  return {
    clientId:
      isForClient &&
      !clientId &&
      !matterId &&
      lang(
        'Choose a client or a case, or log it as firm work.',
        'Chagua mteja au shauri, au irekodi kama kazi ya kampuni.',
      ),
    minutes: !/^\d{0,5}$/.test(minutes.trim()) && lang('Enter whole minutes.', 'Weka dakika kamili.'),
    files:
      files.length > 0 &&
      !(isForClient && matterId) &&
      lang(
        'Files are kept on a case. Choose a case, or remove the files.',
        'Faili huhifadhiwa kwenye shauri. Chagua shauri, au ondoa faili.',
      ),
  };
}

/**
 * A failed upload is returned as it is and nothing is posted. Firm work sends `firm: true` in
 * place of the ids, even if hidden pickers still hold some. Blank minutes and '0' both become
 * undefined, so no duration of zero is sent.
 */
export async function saveLog(values: LogValues) {
  const { purpose, findings, actionsTaken, nextSteps, location, institution, taskId, clientId, matterId } = values;
  const isFirmWork = values.workFor === 'firm';
  const uploaded = await uploadFiles(matterId, values.files);
  if (!uploaded.ok) return uploaded;
  return firm.call('POST /attorneys/activities', {
    body: {
      ...(isFirmWork ? { firm: true } : textsToSend({ clientId, matterId })),
      ...textsToSend({ findings, actionsTaken, nextSteps, location, institution, taskId }),
      kind: values.kind,
      purpose: purpose.trim(),
      occurredAt: instantOf(values.whenLocal),
      durationMinutes: Number(values.minutes) || undefined,
      billable: values.billable,
      publishToClient: values.publishToClient && !isFirmWork,
      geo: values.geo,
      attachmentFileIds: uploaded.data,
    },
  });
}

export function mergeAiFields(fields: DictatedFields): Partial<LogValues> {
  const { purpose, findings, actionsTaken, nextSteps, location, institution, kind, billable } = fields;
  const { matterId, clientId } = fields;
  // `||` lets a `durationMinutes` of 0 give way to `minutes`. The number becomes text because the
  // form keeps minutes as typed: 45 turns into '45'.
  const minutes = (fields.durationMinutes || fields.minutes)?.toString();
  return heard({
    purpose,
    findings,
    actionsTaken,
    nextSteps,
    location,
    institution,
    kind,
    // The model may name what the page does not know.
    matterId: !matterId || matters.data?.some((one) => one.matterId === matterId) ? matterId : undefined,
    clientId: !clientId || clientsById.value.has(clientId) ? clientId : undefined,
    billable,
    minutes,
  });
}
