import { createContext } from 'preact';
import type { FormStatus } from './use-form.ts';

/** The form around a control. It stands apart, since a page may have controls and no form. */
export const FormContext = createContext<FormStatus | undefined>(undefined);
