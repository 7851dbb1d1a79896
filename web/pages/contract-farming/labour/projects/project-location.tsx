/*
 * Handles the place of a project: typing it, taking it from the device, checking it and turning it
 * to and from the stored form. Coordinates stay text while they are edited and become a point only
 * through pointOf. Beside them travels a device mark that says they came from a GPS fix; typing
 * removes it. On saving, that mark decides which source is written to the custom values, and on
 * opening it is rebuilt from them.
 */
import { LocateFixed } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { FarmProject } from '#contract/farming/labour/projects.ts';
import { normalizeLatLng, pointText } from '#contract/farming/map/coordinates.ts';
import type { Point } from '#contract/farming/map/geometry.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { FARM_WORDS } from '../../manage/terms.ts';
import { accuracyText, sampleDeviceGps } from '../../map/boundary/device-gps.ts';
import { OutsideLinks } from '../../map/outside-maps.tsx';
import { PROJECT_WORDS } from './project-terms.ts';

/**
 * Coordinates are kept as text so that unfinished input such as "-6." can stand in the field
 * without being a number yet.
 */
export interface TypedLocation {
  lat: string;
  lng: string;
  /** Only while the coordinates are the device's own. */
  device?: { accuracyM: number; capturedAt: string | undefined } | undefined;
}

export const pointOf = ({ lat, lng }: TypedLocation) => normalizeLatLng(lat, lng);
/**
 * Blank in both fields is allowed, since a project may have no place. As soon as either field has
 * text, the two together must give a point, otherwise the message is returned.
 */
export const locationProblem = (typed: TypedLocation) =>
  Boolean((typed.lat + typed.lng).trim()) && !pointOf(typed) && PROJECT_WORDS.invalidPoint();
/**
 * Writes six decimals, about 0.1 m of latitude: -6.8271 becomes "-6.827100".
 */
export const typedPoint = ({ lat, lng }: Point) => ({ lat: lat.toFixed(6), lng: lng.toFixed(6) });

/**
 * Makes the form value from a stored project, or an empty one when called without it. A coordinate
 * of 0 is kept as "0", because only null and undefined turn into an empty text.
 */
export function locationOf({ gpsLat, gpsLng, customFields }: Partial<FarmProject> = {}): TypedLocation {
  const { _gpsSource: source, _gpsCapturedAt: at, _gpsAccuracyM: accuracy } = customFields ?? {};
  // A recorded source decides alone: "manual" is not a device place even with an accuracy beside
  // it. Only when no source is recorded does an accuracy other than 0 count as a sign of the
  // device.
  const isFromDevice = source ? source === 'device_gps' || source === 'device_geolocation' : Boolean(accuracy);
  const device = { accuracyM: Number(accuracy) || 0, capturedAt: typeof at === 'string' ? at : undefined };
  return { lat: String(gpsLat ?? ''), lng: String(gpsLng ?? ''), ...(isFromDevice && { device }) };
}

/** What the project's custom values keep of how its place was found. */
export function locationKeys(typed: TypedLocation) {
  // Without a valid point the three keys are undefined, even if a device mark is still there. With
  // a point, a missing mark gives "manual". A device place without a recorded time gets the time
  // of saving, and an accuracy of 0 is left undefined.
  const isPlaced = Boolean(pointOf(typed));
  const device = isPlaced ? typed.device : undefined;
  const source = device ? 'device_gps' : 'manual';
  return {
    _gpsSource: isPlaced ? source : undefined,
    _gpsCapturedAt: device && (device.capturedAt ?? new Date().toISOString()),
    _gpsAccuracyM: device?.accuracyM || undefined,
  };
}

/**
 * Used by the location form, which knows the accuracy, and by the drawer's map tab, which passes
 * none. A missing or zero accuracy adds no text.
 */
export function PinLinks({ point, accuracyM }: { point: Point; accuracyM?: number | undefined }) {
  return (
    <Row>
      <Text strong>{dotted(`📍 ${pointText(point, { decimals: 5 })}`, accuracyM ? accuracyText(accuracyM) : '')}</Text>
      <OutsideLinks point={point} of="project" />
    </Row>
  );
}

export function LocationFields({ field }: { field: Field<TypedLocation> }) {
  const [status, setStatus] = useState<{ text: string; isFailure?: boolean }>();
  const typed = field.value;
  const point = pointOf(typed);

  // Any typed change drops the device mark, so locationKeys will record the place as "manual". The
  // status text goes too, since it described the earlier coordinates.
  function type(changes: Partial<TypedLocation>) {
    field.value = { ...typed, ...changes, device: undefined };
    setStatus(undefined);
  }

  // Works with typed as it was when the button was drawn. Each edit puts a new object into
  // field.value, so comparing the two after the wait shows whether anything was changed in
  // between.
  async function locate() {
    if (!navigator.geolocation)
      return toast(lang('Geolocation not available on this device', 'Kifaa hiki hakina huduma ya mahali'), 'error');
    toast(lang('Locating with device GPS...', 'Inatafuta mahali kwa GPS ya kifaa...'), 'info');
    const fix = await sampleDeviceGps('project', (text) => setStatus({ text }));
    // Coordinates that were typed meanwhile stay.
    if (field.value !== typed) return setStatus(undefined);
    // The reason stays under the button after the toast has gone. The coordinates already in the
    // form are left untouched.
    if ('failure' in fix) {
      setStatus({ text: fix.failure, isFailure: true });
      return toast(
        fix.isTooRough
          ? lang('Location too imprecise; coordinates not applied', 'Mahali si sahihi vya kutosha')
          : fix.failure,
        'error',
      );
    }
    if (!fix.point)
      return toast(lang('Location returned invalid coordinates', 'Kifaa kimetoa viwianishi batili'), 'error');
    const accuracy = accuracyText(fix.accuracyM);
    // Written directly and not through type, which would remove the device mark again. The point
    // and its mark are set in one object, so they cannot drift apart; an accuracy of 12.4 m is
    // kept as 12.
    field.value = {
      ...typedPoint(fix.point),
      device: { accuracyM: Math.round(fix.accuracyM), capturedAt: new Date().toISOString() },
    };
    setStatus({ text: lang(`Device location applied. ${accuracy}`, `Mahali pa kifaa pametumika. ${accuracy}`) });
    toast(lang(`Pinned (${accuracy})`, `Alama imewekwa (${accuracy})`));
  }

  return (
    <FieldSet legend={FARM_WORDS.location()}>
      <TextField
        label={PROJECT_WORDS.latitude()}
        placeholder="-6.827100"
        value={typed.lat}
        onChange={(lat) => type({ lat })}
      />
      <TextField
        label={PROJECT_WORDS.longitude()}
        placeholder="37.659200"
        value={typed.lng}
        onChange={(lng) => type({ lng })}
      />
      <Stack gap="small" align="start">
        <Button size="small" icon={LocateFixed} onClick={locate}>
          {lang('Use my location', 'Tumia nilipo')}
        </Button>
        {status && <Text tone={status.isFailure ? 'danger' : 'neutral'}>{status.text}</Text>}
        {point ? (
          <PinLinks point={point} accuracyM={typed.device?.accuracyM} />
        ) : (
          <Text tone="neutral">
            {lang(
              'Add coords to enable map preview & Google Earth integration.',
              'Weka viwianishi ili kuona ramani na Google Earth.',
            )}
          </Text>
        )}
      </Stack>
    </FieldSet>
  );
}
