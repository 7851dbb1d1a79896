/*
 * Holds the state of one editing session and decides whether its result may be stored. Every
 * change of spec restarts a short timer, and the render that follows lands in preview. Saving
 * doesn't reuse that preview: it takes the date out of the current design, puts the needed
 * questions, renders again and hands picture and design to onSave together.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { vxAlert, vxConfirm } from '#ui/overlay/questions.tsx';
import { renderSeal, type SealRender } from '../seal-bitmap.ts';
import { NAME_PLACEHOLDER, PRESETS, type SealPreset, type SealProfile, specFromPreset } from '../seal-presets.ts';
import { isRound, normalizeSpec, type RawSealSpec, type SealSpec } from '../seal-spec.ts';
import { STORED_SCALE, withoutDate } from '../undated-seal.ts';

/**
 * Counted from the last change, so dragging a slider leads to one render after it rests instead of
 * one for each step.
 */
const REPAINT_DELAY_MS = 60;

/** The seal travels inside the settings, with every read of them. */
export const MOST_KILOBYTES = 480;

export interface SealStudioOptions {
  profile: SealProfile;
  /** The stored design, to edit again. */
  spec?: RawSealSpec | null;
  /** Answering false keeps the dialog open. */
  onSave?: (dataUrl: string, spec: SealSpec) => unknown;
  /** Given only while there is a seal to remove. Answering false keeps the dialog open. */
  onDelete?: (() => unknown) | null;
}

export function kilobytesOf({ dataUrl }: SealRender): number {
  // Base64 spends 4 characters on 3 bytes, hence 0.75. A data URL of 655,360 characters gives
  // 491,520 bytes, or 480 KB, which still passes because the checks ask for more than the limit.
  return Math.round((dataUrl.length * 0.75) / 1024);
}

/**
 * The arcs count only on a round seal. On other shapes the text panel doesn't offer them, so a
 * placeholder left there would block saving with no field to correct it in.
 */
export function showsPlaceholder(spec: SealSpec): boolean {
  const shown = [
    ...spec.lines.filter((row) => row.kind === 'text'),
    ...(isRound(spec) ? [spec.arcTop, spec.arcBottom] : []),
  ];
  return shown.some(({ text }) => text.toUpperCase().includes(NAME_PLACEHOLDER));
}

function confirmActionStamp({ name, nameSw }: SealPreset): Promise<boolean> {
  return vxConfirm(
    lang(
      `This is an action stamp (${name}), not a company seal.\n\n` +
        'Saving it will REPLACE the seal your letters, invoices and payslips print with. ' +
        'To keep it for use elsewhere, cancel and use Download instead.\n\nSave it as the company seal anyway?',
      `Huu ni muhuri wa kitendo (${nameSw}), si muhuri wa kampuni.\n\n` +
        'Ukiuhifadhi UTACHUKUA NAFASI ya muhuri wa barua, ankara na payslip. ' +
        'Ili kuutumia kwingine, ghairi kisha uupakue.\n\nUuhifadhi kama muhuri wa kampuni hata hivyo?',
    ),
  );
}

function askForCompanyName(): Promise<void> {
  return vxAlert(
    lang(
      `Type your company name into the seal first — it still says "${NAME_PLACEHOLDER}".\n\n` +
        'Tip: set it once under Settings → Company Profile and every design here fills itself in.',
      `Andika jina la kampuni kwenye muhuri kwanza — bado unasema "${NAME_PLACEHOLDER}".\n\n` +
        'Dokezo: liweke mara moja kwenye Mipangilio → Wasifu wa Kampuni, na kila muundo hapa utajijaza.',
    ),
  );
}

export function createStudio(options: SealStudioOptions) {
  // A stored design comes without a preset, so save doesn't ask about action stamps unless one is
  // picked in this session.
  const preset = signal(options.spec ? undefined : PRESETS[0]);
  const opening = options.spec ? normalizeSpec(options.spec) : specFromPreset(PRESETS[0], options.profile);
  // Edits must put a new object here, not change the old one: object identity wakes the
  // subscribers, exposes an outdated render in repaint and tells isEdited that something changed.
  const spec = signal(opening);
  const preview = signal<SealRender>();

  let repaintTimer: ReturnType<typeof setTimeout>;
  async function repaint(design: SealSpec) {
    const rendered = await renderSeal(design, { scale: STORED_SCALE });
    // A logo that was slow to load must not bring an older design back.
    if (design === spec.peek()) preview.value = rendered;
  }

  // subscribe also runs at once with the opening design, which is what brings the first preview.
  const stop = spec.subscribe((design) => {
    clearTimeout(repaintTimer);
    // A failed render is only logged, and the previous preview stays up.
    repaintTimer = setTimeout(() => repaint(design).catch(console.warn), REPAINT_DELAY_MS);
  });

  function choosePreset(chosen: SealPreset) {
    // The whole design is replaced, so edits made to the earlier one are dropped.
    preset.value = chosen;
    spec.value = specFromPreset(chosen, options.profile);
  }

  /** Answers whether the dialog may close. The picture handed over is always the render of the design handed over. */
  async function save(): Promise<boolean> {
    // Taken once, before any question, so the checks, the render and onSave all work on the same
    // design. A date row disappears here and a logo-date row becomes a logo row.
    const design = withoutDate(spec.peek());
    if (preset.value?.role === 'mark' && !(await confirmActionStamp(preset.value))) return false;
    if (showsPlaceholder(design)) return askForCompanyName().then(() => false);

    // The preview can't stand in for this render: it may lag behind the last edit and may still
    // show the date.
    const rendered = await renderSeal(design, { scale: STORED_SCALE });
    if (kilobytesOf(rendered) > MOST_KILOBYTES) return false;
    // No handler, or one that returns nothing, counts as saved; only an exact false keeps the
    // dialog open.
    return (await options.onSave?.(rendered.dataUrl, design)) !== false;
  }

  // Compares objects, so text typed back to what it was still counts as edited.
  return { spec, preset, preview, choosePreset, save, stop, isEdited: () => spec.value !== opening };
}

export type Studio = ReturnType<typeof createStudio>;
