/*
 * Opens the two overlays for the plant's places: a sheet to switch between them and a form to add
 * one. They lead into each other, as the sheet's add button opens the form and a saved form opens
 * the sheet again. Choosing and adding both go through the location sync, which stores the change
 * and pushes it, while the rows are read back from the stored list.
 */
import { AppWindow, Boxes, Cherry, CookingPot, Factory, Warehouse } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { openListSheet, type SheetRow } from '../frame/list-sheet.tsx';
import { isRestaurant } from '../frame/plant-mode.ts';
import { addLocation, chooseLocation } from './location-sync.ts';
import { knownKind, locationFullName, locationKindLabel, locationKinds } from './location-words.ts';
import { currentLocation, locations, type PlantLocation } from './locations.ts';

/**
 * Needs a key for each kind in `locationKinds`, because `rowOf` looks up the answer of `knownKind`
 * here with no fallback of its own.
 */
const ICONS = {
  factory: Factory,
  restaurant: CookingPot,
  warehouse: Warehouse,
  'sub-store': Boxes,
  window: AppWindow,
  'cherry-store': Cherry,
};

/**
 * The keywords hold the kind as stored beside its label. A place stored with the kind "depot",
 * which is not in the list, gets the factory icon and the Factory badge, yet keeps "depot" among
 * its keywords.
 */
function rowOf(place: PlantLocation): SheetRow {
  return {
    title: place.name,
    detail: dotted(place.address || lang('No address', 'Hakuna anwani'), place.phone),
    keywords: dotted(place.kind, locationKindLabel(place.kind)),
    leading: <IconBox icon={ICONS[knownKind(place.kind)]} />,
    trailing: <Badge>{locationKindLabel(place.kind)}</Badge>,
    selected: place.id === currentLocation()?.id,
    choose: () => chooseLocation(place),
  };
}

/**
 * No requests are joined, as the places come from storage; `joined` only gives them the form that
 * a sheet takes as its source.
 */
const rows = joined([], () => locations().map(rowOf));

export function openLocationSwitch(): void {
  openListSheet({
    title: lang('Your locations', 'Maeneo yako'),
    source: rows,
    placeholder: lang('Search locations…', 'Tafuta maeneo…'),
    empty: lang('No locations yet. Tap the gear to add one.', 'Hakuna maeneo. Bofya alama ya mipangilio kuongeza.'),
    add: { label: lang('New location', 'Eneo jipya'), run: openLocationForm },
    gear: lang('Add location', 'Ongeza eneo'),
  });
}

/**
 * A new place starts at the top level, with an empty `parentId`, and with the kind that suits the
 * plant's present mode.
 */
export function openLocationForm(): void {
  void openFormDialog({
    id: 'mfAddLocForm',
    title: lang('New location', 'Eneo jipya'),
    initial: {
      name: '',
      kind: isRestaurant() ? 'restaurant' : 'factory',
      parentId: '',
      address: '',
      phone: '',
      notes: '',
    },
    // `kind` and `parentId` come from selects and pass through as they are, while typed text loses
    // its outer spaces, so " Window 2 " is stored as "Window 2". `addLocation` also makes the
    // place the chosen one, so the sheet that opens after saving marks it as selected.
    submit({ name, address, phone, notes, ...chosen }) {
      return succeed(
        addLocation({
          ...chosen,
          name: name.trim(),
          address: address.trim(),
          phone: phone.trim(),
          notes: notes.trim(),
        }),
      );
    },
    success: lang('Location saved', 'Eneo limehifadhiwa'),
    onSaved: openLocationSwitch,
    // The "—" option stands for an empty `parentId`, the same value that marks a top-level place
    // in storage.
    body: ({ fields }) => (
      <>
        <TextField
          label={WORDS.name()}
          field={fields.name}
          required={lang('Location name is required', 'Jina la eneo linahitajika')}
          wide
        />
        <SelectField<string> label={WORDS.type()} field={fields.kind} options={locationKinds.options()} />
        <SelectField
          label={lang('Part of', 'Sehemu ya')}
          field={fields.parentId}
          options={[
            { value: '', label: '—' },
            ...locations().map((place) => ({ value: place.id, label: locationFullName(place) })),
          ]}
        />
        <TextField label={WORDS.address()} field={fields.address} />
        <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
        <TextAreaField label={WORDS.notes()} field={fields.notes} rows={2} />
      </>
    ),
  });
}
