import { signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import type { Field } from '#ui/form/field.ts';

/** The picker that tags a record with a project. Empty, and so not shown, until the projects module fills it. */
export const projectFieldSlot = signal<ComponentType<{ id: string; field: Field<string> }>>();
