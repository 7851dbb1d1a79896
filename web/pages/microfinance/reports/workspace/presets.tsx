/*
 * Saves, loads and deletes named presets for any form that supplies a store. The typed name is the
 * key: the preset that bears it is marked in the list, replaced on saving and removed by the
 * delete button. What a preset holds is up to the caller, which makes it in collect and puts it
 * back on the screen in onLoad.
 */
import type { Signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import type { TenantValue } from '#core/storage/tenant-storage.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';

interface PresetsProps<Preset> {
  store: TenantValue<Preset[]>;
  /**
   * Owned by the caller, which may use it further, as the custom builder does for its report
   * title.
   */
  name: Signal<string>;
  nameId: string;
  /** What stands on the screen, under the given name. */
  collect: (name: string) => Preset;
  savedText: (name: string) => string;
  onLoad: (preset: Preset) => void;
}

/** Choices kept on this device under a name. Saving under a name that is taken replaces that preset in its place. */
export function Presets<Preset extends { name: string }>(props: PresetsProps<Preset>) {
  const { store, name } = props;
  const presets = store.read() ?? [];
  const typed = name.value.trim();
  // The match is exact after trimming: " Weekly " finds "Weekly", but "weekly" does not. A result
  // of -1 hides the delete button and makes saving append.
  const place = presets.findIndex((preset) => preset.name === typed);

  // Takes the whole new list, and shows the message of success only if the store reports that it
  // was written.
  function keep(changed: Preset[], message: string) {
    if (store.write(changed)) toast(message);
    else toast(lang('This device could not store the preset.', 'Kifaa hiki hakikuweza kuhifadhi mpangilio.'), 'error');
  }

  function save() {
    if (!typed) return toast(lang('Give the preset a name first.', 'Toa jina kwanza.'), 'error');
    const preset = props.collect(typed);
    // Both branches make a new array, so the list that was read stays unchanged if the write
    // fails.
    keep(place < 0 ? [...presets, preset] : presets.with(place, preset), props.savedText(typed));
  }

  function load(position: number) {
    const preset = presets[position];
    if (!preset) return;
    // Taking over the name makes this preset the one that the next save or delete acts on.
    name.value = preset.name;
    props.onLoad(preset);
  }

  return (
    <FieldSet legend={lang('Presets', 'Mipangilio iliyohifadhiwa')}>
      <SelectField
        label={lang('Load a preset', 'Pakia mpangilio')}
        options={presets.map((preset, position) => ({ value: position, label: preset.name }))}
        disabled={presets.length === 0}
        value={place}
        onChange={load}
      />
      <TextField id={props.nameId} label={lang('Preset name', 'Jina la mpangilio')} field={name} />
      <Row>
        <Button onClick={save}>{lang('Save preset', 'Hifadhi mpangilio')}</Button>
        {place >= 0 && (
          <Button
            variant="ghost"
            onClick={() => keep(presets.toSpliced(place, 1), lang('Preset deleted.', 'Imefutwa.'))}
          >
            {WORDS.delete()}
          </Button>
        )}
      </Row>
    </FieldSet>
  );
}
