import { computed } from '@preact/signals';

/** Where a control keeps its value: a handle from `form.fields`, or any plain signal. */
export interface Field<Value> {
  value: Value;
  readonly name?: string;
  readonly error?: string | undefined;
}

export type Fields<Values> = { readonly [Name in keyof Values]-?: Field<Values[Name]> };

/** A control takes a `field`, or a `value`. `onChange` hears every edit either way. */
export type Binding<Value> = { onChange?: (value: Value) => void } & (
  | { field: Field<Value>; value?: never }
  | { field?: never; value: Value }
);

/** One handle for each member of an object-valued field or signal. Writing one replaces the object. */
export function fieldsOf<Values extends object>(
  source: Field<Values>,
  errorOf?: (name: keyof Values) => string | undefined,
): Fields<Values> {
  const handles = new Map<keyof Values, Field<Values[keyof Values]>>();

  function createHandle(name: keyof Values): Field<Values[keyof Values]> {
    // Computed, so that typing in one field does not redraw the others.
    const current = computed(() => source.value[name]);
    const error = computed(() => errorOf?.(name));
    return {
      name: String(name),
      get value() {
        return current.value;
      },
      set value(next) {
        source.value = { ...source.value, [name]: next };
      },
      get error() {
        return error.value;
      },
    };
  }

  // Handles are made on first use, because optional members are absent from the initial values.
  const lookUp = (_target: unknown, name: keyof Values & string) => {
    if (!handles.has(name)) handles.set(name, createHandle(name));
    return handles.get(name);
  };
  return new Proxy<Fields<Values>>(Object.create(null), { get: lookUp });
}
