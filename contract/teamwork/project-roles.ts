import * as v from 'valibot';
import { definePermissions } from '../auth/permissions.ts';
import { amount, trimmedText } from '../field-shapes.ts';
import { percentage } from './project.ts';

export const projectRoles = definePermissions({
  module: 'teamwork',
  slot: 'specialty',
  permissions: [
    'view_projects',
    'manage_projects',
    'edit_plan',
    'view_cost',
    'set_budget',
    'tag_cost',
    'view_claims',
    'record_measurement',
    'certify',
    'approve_variation',
    'view_diary',
    'manage_resources',
  ],
  always: ['view_projects'],
  withoutRole: ['view_projects', 'view_diary'],
  roles: {
    project_manager: { label: 'Project Manager', swahiliLabel: 'Meneja wa Mradi', permissions: 'all' },
    quantity_surveyor: {
      label: 'Quantity Surveyor',
      swahiliLabel: 'Mkadiriaji Majenzi',
      permissions: ['view_cost', 'set_budget', 'tag_cost', 'view_claims', 'record_measurement', 'view_diary'],
    },
    site_supervisor: {
      label: 'Site Supervisor',
      swahiliLabel: 'Msimamizi wa Eneo la Kazi',
      permissions: ['edit_plan', 'record_measurement', 'view_diary', 'manage_resources'],
    },
  },
});

export type ProjectPermission = (typeof projectRoles.permissions)[number];

const projectRole = v.looseObject({
  key: trimmedText,
  label: trimmedText,
  permissions: v.optional(v.array(v.string())),
  /** Present only when the role is confined to these projects. */
  projects: v.optional(v.array(v.string())),
  approvalLimitTzs: v.optional(amount),
  active: v.optional(v.boolean()),
});
export type ProjectRole = v.InferOutput<typeof projectRole>;

export const projectSettingsInput = v.object({
  customRoles: v.optional(v.array(projectRole)),
  requireProjectOnCost: v.optional(v.boolean()),
  defaultRetentionPercent: v.optional(percentage),
});
export type ProjectSettings = v.InferOutput<typeof projectSettingsInput>;

/** An absent `viewCost` or `recordMeasurement` counts as yes, and so do the last six, which not every server sends. */
export interface ProjectFlags {
  setBudget?: boolean;
  viewCost?: boolean;
  recordMeasurement?: boolean;
  certify?: boolean;
  approveVariation?: boolean;
  /** Above 0 where there is a limit. */
  approvalLimitTzs?: number;
  viewClaims?: boolean;
  manageProjects?: boolean;
  editPlan?: boolean;
  tagCost?: boolean;
  manageResources?: boolean;
  /** The prices of the work, and the budget. `setBudget` decides about the two amounts of the project itself. */
  priceWork?: boolean;
}
