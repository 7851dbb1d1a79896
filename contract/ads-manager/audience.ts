export const AUDIENCE_KINDS = [
  'custom_crm',
  'custom_pixel',
  'custom_engagement',
  'custom_video',
  'lookalike',
  'saved_interest',
  'exclusion',
] as const;

export const FUNNEL_STAGES = ['cold', 'warm', 'hot'] as const;
export type FunnelStage = (typeof FUNNEL_STAGES)[number];

export interface Audience {
  audienceId: string;
  name: string;
  kind: string;
  size?: number;
  adAccountId: string;
  platform: string;
  clientId?: string | undefined;
  /** Present once the audience is live on its platform. */
  externalId?: string | undefined;
  funnelStage?: FunnelStage | undefined;
  stage?: FunnelStage;
  spec?: Record<string, unknown>;
  createdBy?: 'user' | 'ai';
  createdAt?: string;
  updatedAt?: string;
}

export type NewAudience = Pick<Audience, 'adAccountId' | 'platform' | 'kind' | 'name' | 'funnelStage'> &
  Required<Pick<Audience, 'spec' | 'createdBy'>>;

export interface AudienceType {
  type: string;
  label: string;
  hint: string;
  kind: string;
  source?: 'pixel' | 'page' | 'instagram' | 'video' | 'seed';
  urlRule?: { required?: boolean };
  /** For how many days a person stays in the audience. */
  retention?: { min: number; max: number; default: number };
  /** What a person must have done, where there is a choice. */
  actions?: string[];
  /** Members are added right after it is made. */
  upload?: boolean;
}

export type AudienceSources = Partial<Record<NonNullable<AudienceType['source']>, { id: string; name: string }[]>>;

export interface AudienceMember {
  email?: string;
  phone?: string;
  firstName?: string;
  lastName?: string;
}

export type AudienceProposal =
  | string
  | {
      name?: string;
      title?: string;
      description?: string | string[];
      rationale?: string | string[];
      interests?: string | string[];
      kind?: string;
      spec?: Record<string, unknown> | string | null;
      funnelStage?: string;
    };
