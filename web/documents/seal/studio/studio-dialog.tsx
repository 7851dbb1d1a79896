/*
 * Runs the seal editor in a dialog, from opening it to saving or removing the seal. showStudio
 * makes one studio state per opening and hands it down: the design buttons and the panels write to
 * it, and the preview pane and the footer read the render that follows. Saving and removing close
 * the dialog unless they are refused, declined or fail.
 */
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { renderSeal } from '../seal-bitmap.ts';
import { PRESETS, type SealPreset, type SealProfile, specFromPreset } from '../seal-presets.ts';
import { DatePanel, InkPanel, LogoPanel, ShapePanel } from './look-panels.tsx';
import { PreviewPane } from './preview-pane.tsx';
import { createStudio, kilobytesOf, MOST_KILOBYTES, type SealStudioOptions, type Studio } from './studio-state.ts';
import { TextPanel } from './text-panel.tsx';
import './studio.css';

/**
 * The keys are also the tab values. A panel added here needs its own entry in the Tabs options
 * below, or nobody can reach it.
 */
const PANELS = { text: TextPanel, shape: ShapePanel, logo: LogoPanel, date: DatePanel, ink: InkPanel };

/**
 * The pressed state compares objects, not keys, so the studio must hold the very object from
 * PRESETS. With a stored design no preset is set at first, and no button is pressed.
 */
function PresetButton({ preset, profile, studio }: { preset: SealPreset; profile: SealProfile; studio: Studio }) {
  // Drawn from the preset and the profile, not from the studio's spec, so edits don't show in the
  // thumbnail. Scale 1 is enough for a small picture and less work than the scale used for
  // storing.
  const thumbnail = useResource(async () => succeed(await renderSeal(specFromPreset(preset, profile), { scale: 1 })));
  return (
    <button
      type="button"
      class="vxss-preset"
      aria-pressed={studio.preset.value === preset}
      onClick={() => studio.choosePreset(preset)}
    >
      <img src={thumbnail.data?.dataUrl} alt="" />
      {lang(preset.name, preset.nameSw)}
    </button>
  );
}

function Panels({ studio }: { studio: Studio }) {
  const [shown, setShown] = useState<keyof typeof PANELS>('text');
  // The capital letter matters: JSX would take a lower-case name for an HTML tag. Switching tabs
  // swaps the component, so whatever must outlast the switch belongs in the studio, not in a
  // panel's own state.
  const Panel = PANELS[shown];
  return (
    <Stack>
      <Tabs
        label={lang('Parts of the seal', 'Sehemu za muhuri')}
        value={shown}
        onChange={setShown}
        options={[
          { value: 'text', label: lang('Text', 'Maandishi') },
          { value: 'shape', label: lang('Shape', 'Umbo') },
          { value: 'logo', label: lang('Logo', 'Nembo') },
          { value: 'date', label: WORDS.date() },
          { value: 'ink', label: lang('Ink', 'Wino') },
        ]}
      />
      <Panel studio={studio} />
    </Stack>
  );
}

function StudioDialog({ studio, options, close }: { studio: Studio; options: SealStudioOptions; close: () => void }) {
  const { profile, onDelete } = options;
  const rendered = studio.preview.value;
  // The function itself is handed over, not its answer, so the guard can ask about the design as
  // it is at that time.
  useUnsavedGuard(studio.isEdited);

  async function save() {
    try {
      // A false answer means that a question was declined, the placeholder is still there, the
      // picture is too heavy or onSave refused. The dialog then stays open with the edits in it,
      // as it does after an error.
      if (await studio.save()) close();
    } catch (error) {
      console.warn('[seal-studio] save failed', error);
      toast(lang('Could not save the seal.', 'Imeshindwa kuhifadhi muhuri.'), 'error');
    }
  }

  async function remove() {
    if (!(await vxConfirm(lang('Remove the company seal?', 'Ondoa muhuri wa kampuni?')))) return;
    // Only an exact false keeps the dialog open; a handler that returns nothing counts as done.
    if ((await onDelete?.()) !== false) close();
  }

  // Saving waits for a first render. The weight checked here is that of the preview, which may
  // still carry the date, so studio.save weighs the undated picture again.
  const footer = (
    <>
      {onDelete && <Button onClick={remove}>{lang('Remove seal', 'Ondoa muhuri')}</Button>}
      <CancelButton />
      <Button variant="primary" disabled={!rendered || kilobytesOf(rendered) > MOST_KILOBYTES} onClick={save}>
        {lang('Save seal', 'Hifadhi muhuri')}
      </Button>
    </>
  );

  return (
    <Dialog title={lang('Seal Studio', 'Studio ya Muhuri')} size="wide" class="vxss-dialog" footer={footer}>
      <div class="vxss-presets" role="group" aria-label={lang('Designs', 'Miundo')}>
        {PRESETS.map((preset) => (
          <PresetButton key={preset.key} preset={preset} profile={profile} studio={studio} />
        ))}
      </div>
      <div class="vxss-workbench">
        <PreviewPane studio={studio} companyName={profile.companyName} />
        <Panels studio={studio} />
      </div>
    </Dialog>
  );
}

export async function showStudio(options: SealStudioOptions): Promise<void> {
  const studio = createStudio(options);
  await openDialog((close) => <StudioDialog studio={studio} options={options} close={close} />);
  // Must come after the dialog is finished: once the subscription ends, edits no longer repaint
  // the preview.
  studio.stop();
}
