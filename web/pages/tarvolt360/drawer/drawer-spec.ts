import type { ComponentChildren } from 'preact';
import type { RecordOf, RecordType } from '#contract/fleet/record-types.ts';
import type { Action } from '#ui/actions/menu.tsx';
import type { Fact } from '#ui/display/facts.tsx';
import type { OptionalItems } from '#ui/present.ts';

/** What a type's drawer has beyond what every drawer has. */
export interface Particulars {
  name?: string;
  /** Key figures, above the tabs. */
  figures?: OptionalItems<Fact>;
  /** Beside them, but in no print: a customer may be handed one. */
  internalFigures?: Fact[];
  /** Before the fields of the type's form, in "General info". */
  facts?: OptionalItems<Fact>;
  extra?: ComponentChildren;
  /** Before the common ones, so the first is the main button. */
  actions?: OptionalItems<Action>;
}

export interface DrawerSpec<Row> {
  /** Other types that `describe` looks up. */
  needs?: readonly RecordType[];
  describe(record: Row): Particulars;
}

export type Drawers = { [Type in RecordType]?: DrawerSpec<RecordOf<Type>> };
