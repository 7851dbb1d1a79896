/*
 * Runs the dialog that composes a WhatsApp campaign, then either saves and sends it or saves it
 * and checks its audience. Both buttons submit the same form; the onlyChecks ref tells save which
 * was pressed. CampaignFields edits the values, waCollectCampaign turns them into the request or
 * names what is missing, and the store and execute pair talks to the server. What a check or a
 * refused send reports goes into checkBox, shown under the fields. A successful send closes the
 * dialog, while a check leaves it open for changes.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { fieldsOf } from '#contract/fields.ts';
import type { AudienceGroup } from '#contract/messaging/audience.ts';
import { needsMedia, type TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { audienceGroups } from '#features/audience/audience-groups.ts';
import { AudiencePicker } from '#features/audience/audience-picker.tsx';
import { HeaderMediaField } from '#features/whatsapp/header-media.tsx';
import { lineOptions, senderLines, useTemplates } from '#features/whatsapp/sender-lines.ts';
import { createCampaignMessage, optInLabel, sendingToText } from '#features/whatsapp/sending.ts';
import { Button } from '#ui/actions/button.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { AudienceCheck, checkAudience, previewFailed } from './audience-check.tsx';
import { hourText } from './campaign-list.tsx';
import { type CampaignValues, startingFrom, waCollectCampaign } from './campaign-values.ts';
import '#features/message-preview.css';

/**
 * A save ends in one of two shapes: a campaignId when it was only stored for a check, or queued
 * when it was sent. Code that reads the outcome tells them apart with the in operator.
 */
type CampaignForm = FormState<CampaignValues, { campaignId: string } | { queued: number }>;

/**
 * Values run from 0 to 23, so the last choice reads 23:00 and midnight is 0.
 */
const HOURS = Array.from({ length: 24 }, (_, value) => ({ value, label: hourText(value) }));

const isLeadGroup = ({ key }: AudienceGroup) => key.includes('whatsapp-leads');
/**
 * The difference is 1 when only the second group is a lead group, which moves it forward. Groups
 * of the same kind compare as 0 and keep their order, since the sort is stable. toSorted makes a
 * copy, so the shared audienceGroups data is not reordered for its other users.
 */
const leadGroupsFirst = partOf(audienceGroups, (groups) =>
  groups.toSorted((first, second) => Number(isLeadGroup(second)) - Number(isLeadGroup(first))),
);
/**
 * Until a sender is picked, phoneNumberId stays empty in the form and the first line stands in for
 * it. The sender field, the template list and save all go through here, so what is shown, what is
 * offered and what is sent belong to the same line. With no lines the result is an empty string.
 */
const lineOf = ({ phoneNumberId }: CampaignValues) => phoneNumberId || (lineOptions()[0]?.value ?? '');

function previewText({ bodyText, footerText, buttonLabels }: TemplateShape): string {
  const buttons = buttonLabels.map((label) => `[${label}]`).join(' ');
  // An empty footer or button list adds nothing, not even its line breaks. Body "Hi", footer "Bye"
  // and buttons "Yes" and "No" give "Hi", a blank line, "Bye", then "[Yes] [No]".
  return bodyText + (footerText && `\n\n${footerText}`) + (buttons && `\n${buttons}`);
}

function TemplateValues({ form, template }: { form: CampaignForm; template: TemplateShape }) {
  // There is one entry for each variable in the body, as startingFrom sized the array. Indexes
  // count from 0 and labels from 1, so entry 0 is shown as {{1}}. A change copies the array using
  // with, taking form.values at the time of typing so that edits to other entries are not lost.
  const { bodyParams } = form.values;
  return (
    <>
      <p class="message-preview">{previewText(template)}</p>
      {needsMedia(template.headerFormat) && (
        <HeaderMediaField format={template.headerFormat} field={form.fields.media} />
      )}
      {template.headerHasVariable && (
        <TextField field={form.fields.headerText} label={lang('Header {{1}}', 'Kichwa {{1}}')} />
      )}
      {bodyParams.map((value, index) => (
        <TextField
          key={index}
          label={`${lang('Message', 'Ujumbe')} {{${index + 1}}}`}
          hint={
            index === 0 && lang('{first_name} gives each person’s own name.', '{first_name} huweka jina la kila mtu.')
          }
          value={value}
          onChange={(typed) => form.set({ bodyParams: form.values.bodyParams.with(index, typed) })}
        />
      ))}
    </>
  );
}

function TemplateChoice({ form }: { form: CampaignForm }) {
  const { template } = form.values;
  const templates = useTemplates(lineOf(form.values));
  const none = lang(
    'No approved templates yet — create one in Social Media → Templates',
    'Bado hakuna violezo vilivyoidhinishwa — unda kimoja kwenye Mitandao ya Kijamii → Violezo',
  );
  return (
    <Loaded resource={templates} loading={lang('Loading templates…', 'Inapakia violezo…')}>
      {(usable) => {
        // Name and language are compared together, because a name alone does not tell two
        // translations apart. With nothing picked the name test fails first, so template.language
        // is not read on null. The result is -1 when the picked template is not in this list.
        const chosen = usable.findIndex(
          ({ name, language }) => name === template?.name && language === template.language,
        );
        // Options are identified by their position in the list. An empty or unknown position finds
        // no template, and startingFrom(null) then clears the choice and its values. Keying
        // TemplateValues by position builds its inputs anew when another template is picked.
        return (
          <>
            <SelectField
              wide
              label={lang('Template', 'Kiolezo')}
              placeholder={usable.length > 0 ? lang('Select a template', 'Chagua kiolezo') : none}
              options={usable.map(({ name, category, language }, index) => ({
                value: String(index),
                label: `${name} · ${category} (${language})`,
              }))}
              value={template ? String(chosen) : ''}
              onChange={(position: string) => form.set(startingFrom(usable[Number.parseInt(position)] ?? null))}
            />
            {template && <TemplateValues key={chosen} form={form} template={template} />}
          </>
        );
      }}
    </Loaded>
  );
}

function CampaignFields({ form }: { form: CampaignForm }) {
  const { fields } = form;
  // Changing the sender also clears the template and everything typed for it, because the
  // templates offered depend on the line. The template choice appears only once there is at least
  // one line to choose from.
  return (
    <>
      <TextField field={fields.name} label={lang('Campaign name', 'Jina la kampeni')} />
      <Loaded resource={senderLines}>
        {(lines) => (
          <>
            <SelectField
              label={lang('From', 'Kutoka')}
              placeholder={lang('No connected WhatsApp number', 'Hakuna namba ya WhatsApp iliyounganishwa')}
              options={lineOptions()}
              value={lineOf(form.values)}
              onChange={(phoneNumberId: string) => form.set({ phoneNumberId, ...startingFrom(null) })}
            />
            {lines.length > 0 && <TemplateChoice form={form} />}
          </>
        )}
      </Loaded>
      <FieldSet legend={lang('Audience', 'Walengwa')}>
        <AudiencePicker
          groups={leadGroupsFirst}
          field={fields.groupKeys}
          empty={lang('No contact groups yet.', 'Bado hakuna makundi ya anwani.')}
        />
        <CheckboxField wide field={fields.requireOptIn} label={optInLabel()} />
      </FieldSet>
      <FieldSet
        columns={3}
        legend={lang('Sending hours', 'Saa za kutuma')}
        description={lang(
          'East Africa Time. The same hour twice means all day.',
          'Saa za Afrika Mashariki. Ukiweka saa ileile mara mbili, ni siku nzima.',
        )}
      >
        <SelectField field={fields.sendWindowStartHour} label={lang('Start', 'Kuanzia')} options={HOURS} />
        <SelectField field={fields.sendWindowEndHour} label={lang('End', 'Hadi')} options={HOURS} />
        <NumberField nullable whole min={0} field={fields.dailyLimit} label={lang('Daily limit', 'Kikomo cha siku')} />
      </FieldSet>
    </>
  );
}

function CampaignDialog({ close }: { close: () => void }) {
  // The initializer form of useState calls createCampaignMessage once for this dialog, so a check,
  // a later send and any retry go through the same store and execute pair.
  const [{ store, execute }] = useState(createCampaignMessage);
  // A ref rather than state, because waSaveAndPreview sets it and save must read the new value
  // within the same submit, before any render.
  const onlyChecks = useRef(false);
  // Holds whatever the box shows: a progress text, a result or an error notice. Null or false
  // hides the box.
  const checkBox = useSignal<ComponentChildren>(null);
  useFresh(audienceGroups);

  async function save(values: CampaignValues) {
    // The fallback line is written in here, since the form's own phoneNumberId may still be empty.
    // A string in return is the message for the user, and nothing has been requested at that
    // point.
    const campaign = waCollectCampaign({ ...values, phoneNumberId: lineOf(values) });
    if (typeof campaign === 'string') return campaign;
    const saved = await store(campaign, onlyChecks.current);
    if (typeof saved === 'string') return saved;
    if (!saved.ok) return failureText(saved, lang('Could not save', 'Imeshindwa kuhifadhi'));
    // A check stops after storing. Sending without this return would message people when the user
    // asked only for a preview.
    if (onlyChecks.current) return saved;

    const sent = await execute(saved.data);
    if (sent.ok) return sent;
    // A refused send may come with counts that explain it. Without counts the value is false,
    // which also removes the result of an earlier check so that it does not stand beside the new
    // error.
    checkBox.value = Boolean(sent.data.counts) && <AudienceCheck counts={fieldsOf(sent.data.counts)} />;
    return failureText(sent, lang('Could not send', 'Imeshindwa kutuma'));
  }

  // The opening values are the careful ones: opt-in required and hours from 09:00 to 18:00. The
  // null dailyLimit means that no limit of the campaign's own is sent.
  const form: CampaignForm = useForm<CampaignValues, { campaignId: string } | { queued: number }>({
    initial: {
      name: '',
      phoneNumberId: '',
      ...startingFrom(null),
      groupKeys: [],
      requireOptIn: true,
      sendWindowStartHour: 9,
      sendWindowEndHour: 18,
      dailyLimit: null,
    },
    choice: () => onlyChecks.current,
    submit: save,
    onSaved(outcome) {
      // The outcome of a check has no queued, so the dialog stays open and no sending toast
      // appears.
      if (!('queued' in outcome)) return;
      close();
      toast(sendingToText(outcome));
    },
  });

  async function waSaveAndPreview() {
    // Set before submit, because save reads it twice: when storing and again when deciding whether
    // to send. It may be reset only after the awaited submit has ended, and must be reset so that
    // the main button sends.
    onlyChecks.current = true;
    const saved = await form.submit();
    onlyChecks.current = false;
    // Nothing can be checked unless the submit succeeded and gave the id of the stored campaign.
    if (!saved || !('campaignId' in saved.data)) return;
    checkBox.value = lang('Checking the audience…', 'Inakagua walengwa…');
    const check = await checkAudience(saved.data.campaignId);
    checkBox.value = check.ok ? (
      <AudienceCheck {...check.data} />
    ) : (
      <Notice tone="danger">{failureText(check, previewFailed())}</Notice>
    );
  }

  // The check button is disabled while the form is busy, so onlyChecks cannot be switched while
  // another submit is still reading it. The box is keyed by its own content: each new value mounts
  // a new element, which calls the ref again and scrolls the result into view.
  return (
    <FormDialog
      form={form}
      size="large"
      title={lang('New WhatsApp Campaign', 'Kampeni Mpya ya WhatsApp')}
      submitLabel={lang('Save and send', 'Hifadhi na utume')}
      discardMessage={draftIsKept()}
      footer={
        <Button disabled={form.busy.value} onClick={waSaveAndPreview}>
          {lang('Save and check', 'Hifadhi na ukague')}
        </Button>
      }
    >
      <FormDraft form={form} name="whatsapp-campaign" />
      <CampaignFields form={form} />
      {checkBox.value && (
        <div id="waCampPreviewBox" ref={scrollIntoView} key={checkBox.value}>
          {checkBox.value}
        </div>
      )}
    </FormDialog>
  );
}

function scrollIntoView(box: HTMLElement | null): void {
  // Waits for the next frame so that the box has been laid out. The ref is also called with null
  // when the box goes away, hence the optional call; nearest scrolls no further than needed.
  requestAnimationFrame(() => box?.scrollIntoView({ block: 'nearest' }));
}

export function openWhatsAppCampaignForm(): Promise<void> {
  return openDialog((close) => <CampaignDialog close={() => close()} />);
}
