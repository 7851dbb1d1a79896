/*
 * Shows the 3D globe with its buttons, and a plain drawing of the same features until the globe is
 * ready or when it fails. An effect starts the globe in an element of the page and keeps one
 * outcome: loading, ready with a way to reset the view, or failed with a message. Its abort
 * controller ends the globe when the features change or the view goes away. A picked feature's
 * popup appears over the globe.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import type { MapFeature } from '../map-features.ts';
import { PlainDrawing } from '../plain-drawing.tsx';
import type { GlobeContent } from './globe-scene.ts';
import './globe-view.css';

interface GlobeViewProps extends Omit<GlobeContent, 'onPick'> {
  label: string;
  onClose: () => void;
}

async function start(element: HTMLElement, content: GlobeContent, closed: AbortSignal) {
  // Imported here so that the scene's code is fetched only when a globe is opened. The device is
  // tested before `openGlobe` loads the much larger 3D library.
  const { canShowGlobe, openGlobe } = await import('./globe-scene.ts');
  if (canShowGlobe()) return openGlobe(element, content, closed);
  throw new Error(lang('this device cannot draw it', 'kifaa hiki hakiwezi kuichora'));
}

/** Features on the real ground. Until they stand there, and where they cannot, their plain drawing is shown. */
export function GlobeView({ label, onClose, ...content }: GlobeViewProps) {
  const element = useRef<HTMLDivElement>(null);
  // Empty while loading; otherwise it has one of the two. Wrapping `resetView` in an object also
  // keeps the state setter from calling it as an updater.
  const [outcome, setOutcome] = useState<{ resetView?: () => void; failure?: string }>({});
  // A click beside the features sets this to undefined, which removes the popup. That popup
  // receives `onClose`, so closing from within it leaves the 3D view.
  const [picked, setPicked] = useState<MapFeature>();

  useEffect(() => {
    const closing = new AbortController();
    function fail(error: unknown) {
      // An abort from the cleanup makes the pending start reject too, and that is no failure to
      // report.
      if (closing.signal.aborted) return;
      // Destroys a widget that was already made before its place is hidden.
      closing.abort();
      setOutcome({ failure: error instanceof Error ? error.message : String(error) });
    }
    setOutcome({});
    if (element.current) {
      start(element.current, { ...content, onPick: setPicked }, closing.signal).then(
        (resetView) => setOutcome({ resetView }),
        fail,
      );
    }
    // The effect depends on the features array itself, so a new array with equal contents also
    // builds the globe anew. Other props take effect at the next start.
    return () => closing.abort();
  }, [content.features]);

  const { resetView, failure } = outcome;
  const hint = lang(
    'Drag to rotate · scroll to zoom · right-drag to tilt · click a part',
    'Buruta kuzungusha · tembeza kukuza · bofya sehemu',
  );
  return (
    <Stack gap="small">
      <Row>
        <Button size="small" onClick={onClose}>
          {lang('◀ 2D map', '◀ Ramani ya 2D')}
        </Button>
        {resetView && (
          <Button size="small" onClick={resetView}>
            {lang('Reset view', 'Rudisha mwonekano')}
          </Button>
        )}
        {!failure && (
          <Text tone="neutral" size="small">
            {resetView ? hint : lang('Loading 3D terrain…', 'Inapakia ardhi ya 3D…')}
          </Text>
        )}
      </Row>
      {failure && (
        <Notice tone="warning">
          {lang(`3D could not load: ${failure} — use the 2D map.`, `3D haikupakia: ${failure} — tumia ramani ya 2D.`)}
        </Notice>
      )}
      <div class="globe-frame">
        {!resetView && <PlainDrawing label={label} features={content.features} />}
        <div class="globe-view" data-waiting={!resetView} hidden={Boolean(failure)}>
          <div ref={element} role="region" aria-label={`${label} (3D)`} />
          {picked?.popup && <div class="globe-answer">{picked.popup(onClose)}</div>}
        </div>
      </div>
    </Stack>
  );
}
