/*
 * Shows the seal being edited with its printed size and file weight, gives notices about the
 * design, and offers it as a PNG, SVG or PDF. The picture, the size note and the weight warning
 * come from the last finished render in studio.preview, while the placeholder and date notices
 * read studio.spec, so the two can differ for a moment after an edit. A download builds its file
 * anew from the spec as it stands at the click and leaves the preview alone.
 */
import { Download } from 'lucide-preact';
import { base64ToBytes } from '#core/files/base64.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { isDated } from '../dated-seal.ts';
import { drawSeal, renderSeal, type SealRender } from '../seal-bitmap.ts';
import { renderPdf } from '../seal-pdf.ts';
import { NAME_PLACEHOLDER } from '../seal-presets.ts';
import { DESIGN_DPI, type SealSpec } from '../seal-spec.ts';
import { kilobytesOf, MOST_KILOBYTES, showsPlaceholder, type Studio } from './studio-state.ts';

const WIDEST_PREVIEW = 300;
/**
 * Each entry serves as the file extension and, in capitals, as the button's label, and buildFile
 * has a branch for it. A kind added here without a branch would fall through to the PDF.
 */
const FILE_KINDS = ['png', 'svg', 'pdf'] as const;

type FileKind = (typeof FILE_KINDS)[number];

async function buildFile(spec: SealSpec, kind: FileKind): Promise<Blob> {
  if (kind === 'png') {
    const { dataUrl } = await renderSeal(spec);
    // The Blob needs raw bytes, so the data URL's header up to and including the first comma is
    // cut off before decoding.
    return new Blob([base64ToBytes(dataUrl.slice(dataUrl.indexOf(',') + 1))], { type: 'image/png' });
  }
  if (kind === 'svg') {
    // The SVG code is loaded at the first SVG download. If the import fails, the error ends up in
    // download's catch like any other.
    const { toSvg } = await import('../seal-svg.tsx');
    return new Blob([(await toSvg(spec)).svg], { type: 'image/svg+xml' });
  }
  const { pixels, cssWidth, cssHeight } = await drawSeal(spec);
  return renderPdf(pixels, cssWidth, cssHeight);
}

/**
 * The default name covers undefined only; an empty string is kept and gives a file called just
 * "seal".
 */
async function download(spec: SealSpec, kind: FileKind, companyName = 'company'): Promise<void> {
  try {
    // Each run of characters other than ASCII letters, digits and underscores becomes one hyphen:
    // "Asha & Sons Ltd." gives "asha-sons-ltd-seal".
    const name = `${companyName} seal`.trim().toLowerCase().replaceAll(/\W+/g, '-');
    await saveFile(await buildFile(spec, kind), `${name}.${kind}`);
  } catch (error) {
    console.warn('[seal-studio] download failed', error);
    await vxAlert(
      lang(
        'Could not build that file. Try again, or use the PNG.',
        'Imeshindwa kutengeneza faili hilo. Jaribu tena, au tumia PNG.',
      ),
    );
  }
}

function sizeNote(rendered: SealRender): string {
  const { width, height, cssWidth, cssHeight } = rendered;
  // Design units divided by DESIGN_DPI are inches, and 25.4 turns those into millimetres. A side
  // of exactly DESIGN_DPI units reads 25 mm after rounding.
  const size = `${[cssWidth, cssHeight].map((units) => Math.round((units / DESIGN_DPI) * 25.4)).join(' × ')} mm`;
  const figures = `${size} · ${width}×${height} px · ~${kilobytesOf(rendered)} KB.`;
  return lang(
    `Transparent PNG · prints ${figures} It sits on any document without a white box behind it.`,
    `PNG angavu · huchapishwa ${figures}`,
  );
}

/**
 * The download buttons peek at the spec when clicked, so they take the newest design even if the
 * preview is still behind. Unlike saving, a download keeps the date and is held back neither by
 * the placeholder nor by the weight limit.
 */
export function PreviewPane({ studio, companyName }: { studio: Studio; companyName: string | undefined }) {
  // Undefined until the first repaint is done; until then the picture, the size note and the
  // weight warning are left out.
  const rendered = studio.preview.value;
  return (
    <div class="vxss-side">
      <div class="vxss-preview">
        {rendered && (
          <img
            src={rendered.dataUrl}
            width={Math.min(WIDEST_PREVIEW, rendered.cssWidth)}
            alt={lang('Seal preview', 'Onyesho la muhuri')}
          />
        )}
      </div>
      <Text block size="small" tone="neutral">
        {rendered && sizeNote(rendered)}
      </Text>
      {showsPlaceholder(studio.spec.value) && (
        <Notice tone="warning">
          {lang(
            `Replace “${NAME_PLACEHOLDER}” with your company name before saving.`,
            `Badilisha “${NAME_PLACEHOLDER}” kwa jina la kampuni yako kabla ya kuhifadhi.`,
          )}
        </Notice>
      )}
      {isDated(studio.spec.value) && (
        <Notice>
          {lang(
            'The company seal is saved without the date, since it is printed on papers of every day. Download this stamp to use it with its date.',
            'Muhuri wa kampuni huhifadhiwa bila tarehe, kwa kuwa huchapishwa kwenye hati za siku zote. Pakua muhuri huu ili kuutumia na tarehe yake.',
          )}
        </Notice>
      )}
      {rendered && kilobytesOf(rendered) > MOST_KILOBYTES && (
        <Notice tone="danger">
          {lang(
            'Too large to save (max 480 KB) — reduce the size or the texture.',
            'Kubwa mno (kikomo 480 KB) — punguza ukubwa au muundo.',
          )}
        </Notice>
      )}
      <Row>
        <Text size="small" strong>
          {WORDS.download()}
        </Text>
        {FILE_KINDS.map((kind) => (
          <Button
            key={kind}
            size="small"
            icon={Download}
            busyLabel="…"
            onClick={() => download(studio.spec.peek(), kind, companyName)}
          >
            {kind.toUpperCase()}
          </Button>
        ))}
      </Row>
    </div>
  );
}
