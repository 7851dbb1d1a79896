/*
 * Shows the pipeline editor: stage cards on one side, and on the other the panels for the selected
 * stage and for the pipeline as a whole. All edits end in the caller's draft, through fields split
 * off by fieldsOf or through a handle made for one stage. The only state kept here is the id of
 * the selected stage; the stage itself is looked up on each render. Inserting, reordering,
 * choosing a template and generating all replace the stages array instead of changing it in place,
 * which is also how GenerateButton notices edits.
 */
import { useState } from 'preact/hooks';
import type { GeneratedStage } from '#contract/recruiting/library-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { fieldsOf, type Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { employeeName, pipelineTemplates } from '../recruiting-records.ts';
import { STAGES } from '../recruiting-terms.ts';
import { GenerateButton, type JobBrief, titleForAi } from './generate-button.tsx';
import { OrderedCards } from './ordered-cards.tsx';
import {
  defaultPipelineName,
  STAGE_PALETTE,
  stageDraft,
  type PipelineDraft,
  type StageDraft,
} from './pipeline-draft.ts';

interface StageBuilderProps {
  draft: Field<PipelineDraft>;
  brief: JobBrief & { employmentType: string };
}

function StagePanel({ stage }: { stage: Field<StageDraft> }) {
  const fields = fieldsOf(stage);
  return (
    <Card title={lang('Selected stage', 'Hatua iliyochaguliwa')}>
      <TextField label={WORDS.name()} field={fields.name} />
      <SelectField
        label={lang('Counts as', 'Inahesabika kama')}
        options={STAGES.options()}
        field={fields.canonicalStage}
      />
      <ColourField label={lang('Colour', 'Rangi')} swatches={STAGE_PALETTE} field={fields.color} />
      <EmployeeField label={lang('Hiring manager', 'Meneja mwajiri')} field={fields.hiringManagerUserId} />
    </Card>
  );
}

function PipelinePanel({ draft, brief }: StageBuilderProps) {
  const { name, description, saveAsTemplate, stages } = fieldsOf(draft);

  // Replaces all stages at once and leaves the pipeline's name, description and template switch
  // alone. stageDraft gives each stage a new id, so the draft does not share ids with the
  // template. An id that is not found, or templates that are not loaded, change nothing.
  function takeTemplate(pipelineId: string) {
    const template = pipelineTemplates.data?.find((pipeline) => pipeline.pipelineId === pipelineId);
    if (template) stages.value = template.stages.map(stageDraft);
  }

  async function generate() {
    const body = { jobTitle: titleForAi(brief), employmentType: brief.employmentType };
    const result = await hrData.call('POST /ai-agent/recruiting/generate-pipeline', { body });
    // GenerateButton expects the list under items, so stages is renamed and the other parts of the
    // reply are kept.
    return mapResult(result, ({ stages: items, ...reply }) => ({ ...reply, items }));
  }

  // The template picker's value is fixed, so it works as a command and not as a stored choice:
  // what remains of it is the copied stages. With no templates it is disabled and its placeholder
  // says why.
  return (
    <Card title={lang('Pipeline', 'Mfuatano')}>
      <TextField
        label={lang('Pipeline name', 'Jina la mfuatano')}
        placeholder={defaultPipelineName(brief.jobTitle)}
        field={name}
      />
      <TextAreaField label={WORDS.description()} rows={2} field={description} />
      <SwitchField label={lang('Save as template', 'Hifadhi kama kiolezo')} field={saveAsTemplate} />
      <Loaded resource={pipelineTemplates}>
        {(templates) => (
          <SelectField<string>
            id="wz-pipe-template"
            label={lang('Start from a template', 'Anza na kiolezo')}
            placeholder={
              templates.length > 0 ? lang('Choose…', 'Chagua…') : lang('No templates yet', 'Bado hakuna violezo')
            }
            disabled={templates.length === 0}
            options={templates.map((template) => ({ value: template.pipelineId, label: template.name }))}
            value=""
            onChange={takeTemplate}
          />
        )}
      </Loaded>
      <GenerateButton
        id="wz-pipe-ai"
        request={generate}
        success={lang('Pipeline generated', 'Mfuatano umeundwa')}
        name={name}
        entries={stages}
        entriesFrom={(outlines: GeneratedStage[]) => outlines.map(stageDraft)}
      />
    </Card>
  );
}

export function StageBuilder({ draft, brief }: StageBuilderProps) {
  const { stages } = fieldsOf(draft);
  const [selectedId, setSelectedId] = useState('');
  // Falls back to the first stage when no id matches, as at the start, after the selected stage is
  // deleted, or once a template or the AI has replaced them all. It is undefined only when there
  // are no stages.
  const selected = stages.value.find(({ id }) => id === selectedId) ?? stages.value[0];

  // Presents one stage as a Field, so that fieldsOf can split it further. It is tied to the id and
  // not to the object or position, and so still finds its stage after an edit has replaced the
  // object or a move has shifted it. A value written back must keep the same id.
  const handleOf = (stage: StageDraft): Field<StageDraft> => ({
    get value() {
      // If the stage has been deleted, the last known object is returned, so a reader still gets a
      // complete stage.
      return stages.value.find(({ id }) => id === stage.id) ?? stage;
    },
    set value(next) {
      // Builds a new array with one entry swapped; if the id is gone, the contents stay the same
      // and the stage does not come back.
      stages.value = stages.value.map((other) => (other.id === stage.id ? next : other));
    },
  });

  function insertAt(position: number) {
    // The colour follows the number of stages and not the gap chosen: with five stages the new one
    // takes palette index 5, the sixth colour, even when inserted at the top.
    const stage = stageDraft({ name: lang('New stage', 'Hatua mpya') }, stages.value.length);
    stages.value = stages.value.toSpliced(position, 0, stage);
    setSelectedId(stage.id);
  }

  // The swatch sets the selection itself, because OrderedCards ignores clicks on buttons inside a
  // card's line. Comparing with selected by identity works since both come from the same stages
  // array.
  const summary = (stage: StageDraft, position: number) => (
    <>
      <strong class="figure">{position + 1}</strong>
      <TextField aria-label={lang('Stage name', 'Jina la hatua')} field={fieldsOf(handleOf(stage)).name} />
      {stage.hiringManagerUserId && (
        <Badge title={lang('Hiring manager', 'Meneja mwajiri')}>{employeeName(stage.hiringManagerUserId)}</Badge>
      )}
      <button
        type="button"
        class="stage-swatch"
        title={lang('Stage colour', 'Rangi ya hatua')}
        aria-pressed={stage === selected}
        onClick={() => setSelectedId(stage.id)}
      />
    </>
  );

  // The key on StagePanel makes a new panel for each selected stage, so nothing the inputs hold
  // for one stage is carried over to the next.
  return (
    <Grid columns="main-side" align="start">
      <OrderedCards
        id="wz-pipe-canvas"
        items={stages.value}
        onChange={(next) => (stages.value = next)}
        keyOf={({ id }) => id}
        selected={selected}
        onSelect={({ id }) => setSelectedId(id)}
        deleteLabel={lang('Delete stage', 'Futa hatua')}
        summary={summary}
        accent={({ color }) => color}
        insert={{ label: lang('Insert a stage here', 'Weka hatua hapa'), run: insertAt }}
      />
      <Stack>
        {selected && <StagePanel key={selected.id} stage={handleOf(selected)} />}
        <PipelinePanel draft={draft} brief={brief} />
      </Stack>
    </Grid>
  );
}
