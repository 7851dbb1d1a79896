/*
 * Lets a boundary be typed, pasted or captured by device GPS, with a live preview of its area and
 * shape. The field's text, one point per line, is the shared state: GPS readings are appended to
 * it, and the preview and the area are parsed from it again. Typing and capturing both go through
 * the write function of BoundaryField, which also keeps the acres field in step. Capture has two
 * ways in, a single sampled position and a continuous walk, and both pass their readings through
 * addFix.
 */
import { CircleStop, Footprints, LocateFixed } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { closedPolygon, parsePolygonText, pointText } from '#contract/farming/map/coordinates.ts';
import { crossesItself, distanceM, meanPoint, planarAreaSqm, SQM_PER_ACRE } from '#contract/farming/map/geometry.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import type { Field } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { OutsideLinks } from '../outside-maps.tsx';
import { BoundarySketch, crossingText, typedAreaText } from './boundary-sketch.tsx';
import { accuracyText, type Fix, fixOf, MOST_ERROR_M, sampleDeviceGps } from './device-gps.ts';

/**
 * In metres. The message for a skipped point names this distance in words, so the two have to
 * change together.
 */
const LEAST_SPACING_M = 3;

/**
 * Each entry is a function, so the language is looked up on render and not when the module loads.
 * The order is label, hint, then title of the GPS part, as BoundaryField unpacks them by position.
 */
const WORDING = {
  farm: () => [
    lang('Boundary coordinates', 'Viwianishi vya mpaka'),
    lang(
      'One lat, lng point per line. Area recalculates when saved.',
      'Nukta moja (lat, lng) kwa mstari. Eneo hukokotolewa ukihifadhi.',
    ),
    lang('Farm boundary from device GPS', 'Mpaka wa shamba kwa GPS ya kifaa'),
  ],
  plot: () => [
    lang('Plot boundary coordinates (optional)', 'Viwianishi vya mpaka wa kitalu (si lazima)'),
    lang(
      'Use lat, lng. If you paste lng, lat the app corrects it when possible.',
      'Tumia lat, lng. Ukibandika lng, lat hurekebishwa inapowezekana.',
    ),
    lang('Plot boundary from device GPS', 'Mpaka wa kitalu kwa GPS ya kifaa'),
  ],
  subplot: () => [
    lang('Subplot boundary coordinates (optional)', 'Viwianishi vya mpaka wa kitalu kidogo (si lazima)'),
    lang('Close-loop boundary for map and area calculation.', 'Mpaka uliofungwa kwa ajili ya ramani na eneo.'),
    lang('Subplot boundary from device GPS', 'Mpaka wa kitalu kidogo kwa GPS ya kifaa'),
  ],
};

interface Status {
  text: string;
  /**
   * Left out for ordinary progress, which is shown in a neutral tone.
   */
  tone?: 'warning' | 'danger';
}

const danger = (text: string): Status => ({ text, tone: 'danger' });
const unavailable = () =>
  danger(lang('Geolocation is not available on this device.', 'Kifaa hiki hakina huduma ya mahali.'));

/** The text is the only store of the points, so typing and walking can take turns. */
function addFix(
  { point, accuracyM, isFresh }: Fix,
  text: string,
  write: (text: string) => void,
  isWalking: boolean,
): Status {
  const accuracy = accuracyText(accuracyM);
  if (!point) return danger(lang('Device returned invalid coordinates.', 'Kifaa kimetoa viwianishi batili.'));
  if (!isFresh)
    return danger(
      lang(
        'Device GPS fix is stale. Move outdoors and try again.',
        'Taarifa ya GPS ni ya zamani. Toka nje ujaribu tena.',
      ),
    );
  // Reached only by a fresh reading with a valid point. The limit itself is still accepted, and
  // just larger errors are turned away.
  if (accuracyM > MOST_ERROR_M.boundary) {
    return danger(
      lang(
        `Device location is too rough (${accuracy}). Broad desktop/Wi-Fi location was not added.`,
        `Mahali pa kifaa si sahihi vya kutosha (${accuracy}), kwa hiyo hapakuongezwa.`,
      ),
    );
  }
  // Parsed again for each reading, so points that were typed or deleted since the last one are
  // taken into account.
  const points = parsePolygonText(text);
  const last = points.at(-1);
  // Compares with the last point only, so a walk may end close to where it began. A reading 2 m
  // from the last point is skipped, and one at exactly 3 m is added. Without this, standing still
  // would pile up points.
  if (last && distanceM(last, point) < LEAST_SPACING_M) {
    const skipped = lang(
      'Skipped duplicate point within 3 m. Keep walking the edge.',
      'Nukta ya ndani ya m 3 imerukwa. Endelea kutembea mpakani.',
    );
    return { text: skipped, tone: 'warning' };
  }
  // A line that cannot be read stays too, to be corrected.
  write([text.trim(), pointText(point)].filter(Boolean).join('\n'));
  // The points were counted before the write, hence the 1: with three points already there, this
  // says point 4. An accuracy of 0 is not shown.
  const added =
    lang('Added point ', 'Imeongeza nukta ') + (points.length + 1) + (accuracyM > 0 ? ` (${accuracy})` : '');
  return { text: added + (isWalking ? lang(' while tracking.', ' ukitembea.') : '.') };
}

function Capture({ field, write }: { field: Field<string>; write: (text: string) => void }) {
  const [status, setStatus] = useState<Status>();
  const [isWalking, setWalking] = useState(false);
  // Turns false when the form goes away. Sampling a position takes time, and its result must then
  // not be written into a field whose form is gone.
  const isOpen = useRef(true);
  useEffect(() => () => void (isOpen.current = false), []);

  // A walk belongs to its form, and ends with it.
  useEffect(() => {
    // The watch follows this one flag: setting it starts the watch, and clearing it runs the
    // cleanup below. The Stop button, a failure and the closing of the form therefore all end the
    // walk the same way.
    if (!isWalking) return undefined;
    // The callback reads the field's value at each reading, although the effect runs only when the
    // flag changes. A copy taken at the start would make every new point overwrite the one before.
    const watch = navigator.geolocation.watchPosition(
      (reading) => setStatus(addFix(fixOf(reading), field.value, write, true)),
      ({ message }) => {
        // A last reading would else say that the walk goes on.
        navigator.geolocation.clearWatch(watch);
        setStatus(danger(lang('Live tracking failed: ', 'Imeshindwa kufuatilia mahali ulipo: ') + message));
        // Also enables the walk button again. The cleanup that follows clears the watch a second
        // time, which the browser ignores.
        setWalking(false);
      },
      { enableHighAccuracy: true, timeout: 20_000, maximumAge: 0 },
    );
    return () => navigator.geolocation.clearWatch(watch);
  }, [isWalking]);

  async function addCurrentPoint() {
    if (!navigator.geolocation) return setStatus(unavailable());
    // The callback shows progress while sampling goes on. The result is either a fix or an object
    // with a failure text, and the next line tells them apart.
    const fix = await sampleDeviceGps('boundary', (text) => setStatus({ text }));
    if (isOpen.current) setStatus('failure' in fix ? danger(fix.failure) : addFix(fix, field.value, write, false));
  }

  function startWalk() {
    // Checked before the flag is set, because the effect uses the geolocation service without
    // asking whether it exists.
    if (!navigator.geolocation) return setStatus(unavailable());
    setWalking(true);
    setStatus({
      text: lang(
        'Live tracking started. Walk the farm edge slowly; good points are added automatically.',
        'Ufuatiliaji umeanza. Tembea mpakani polepole; nukta nzuri zinaongezwa zenyewe.',
      ),
    });
  }

  return (
    <>
      <Row>
        <Button size="small" icon={LocateFixed} onClick={addCurrentPoint}>
          {lang('Add my position', 'Ongeza nilipo')}
        </Button>
        <Button id="cfBoundaryStartBtn" size="small" icon={Footprints} disabled={isWalking} onClick={startWalk}>
          {lang('Walk the edge', 'Tembea mpakani')}
        </Button>
        <Button
          id="cfBoundaryStopBtn"
          size="small"
          icon={CircleStop}
          disabled={!isWalking}
          onClick={() => setWalking(false)}
        >
          {lang('Stop', 'Simama')}
        </Button>
      </Row>
      <div role="status">{status && <Text tone={status.tone ?? 'neutral'}>{status.text}</Text>}</div>
    </>
  );
}

/**
 * Works on the text as it stands, so it also follows a boundary that is half typed. The area needs
 * 3 points: with 2 the line shows the count and asks for more.
 */
function Preview({ text }: { text: string }) {
  const points = parsePolygonText(text);
  const centre = meanPoint(points);
  // closedPolygon is applied first because the text normally lists the corners without repeating
  // the first one at the end.
  const measure =
    points.length > 2
      ? typedAreaText(planarAreaSqm(closedPolygon(points)))
      : lang('add at least 3 edge points to calculate area', 'ongeza angalau nukta 3 za mpaka kupata eneo');
  return (
    <Stack id="cfBoundaryPreview" gap="small">
      <Text>{`${lang(counted(points.length, 'point'), `Nukta ${points.length}`)} · ${measure}`}</Text>
      {crossesItself(closedPolygon(points)) && <Text tone="danger">{crossingText()}</Text>}
      {centre && <OutsideLinks point={centre} of="boundary" />}
      <BoundarySketch points={points} />
    </Stack>
  );
}

/**
 * The text and the acres are two fields of the same form, and this component writes to both.
 */
interface BoundaryFieldProps {
  of: keyof typeof WORDING;
  field: Field<string>;
  /** Follows the area that the points enclose. */
  acresField: Field<number | null>;
}

/** A boundary that is typed, pasted or walked. */
export function BoundaryField({ of, field, acresField }: BoundaryFieldProps) {
  const [label, hint, title = ''] = WORDING[of]();
  // The one way in for typed and captured points alike. Writing to the field directly would leave
  // the acres behind.
  function write(text: string) {
    field.value = text;
    // Rounded to three decimals and turned back into a number: 0.51249 acres becomes 0.512, while
    // 1 square metre rounds to 0.
    const acres = Number((planarAreaSqm(closedPolygon(parsePolygonText(text))) / SQM_PER_ACRE).toFixed(3));
    // A result of 0, as from a boundary too small to count, leaves the acres as they were, so an
    // area entered by hand is not wiped out.
    if (acres > 0) acresField.value = acres;
  }

  return (
    <>
      <TextAreaField
        label={label}
        hint={hint}
        placeholder={'-6.827100, 37.659200\n-6.827500, 37.661000\n-6.829000, 37.660700'}
        rows={4}
        wide
        field={field}
        onChange={write}
      />
      <FieldSet id="cfBoundaryCapture" legend={title} columns={1}>
        <Stack gap="small">
          <Capture field={field} write={write} />
          <Preview text={field.value} />
        </Stack>
      </FieldSet>
    </>
  );
}
