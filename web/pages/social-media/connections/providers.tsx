/*
 * Gives a social provider its look and draws the marks and chips built on it. A provider string
 * goes through providerLook to an icon and colour, and the colour reaches the stylesheet as the
 * custom property `--provider`. ProviderChip is the shared button. ProfileChips fills a row with
 * it from the loaded connections, showing the choice in activeProvider and writing a new one to
 * chosenProvider.
 */
import {
  AtSign,
  BriefcaseBusiness,
  Camera,
  Globe,
  Hash,
  type LucideIcon,
  MessageCircle,
  MessagesSquare,
  Music2,
  ThumbsUp,
} from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { connectionName, providerLabel, type SocialConnection } from '#contract/social-media/connection.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { smOpenConnectProfileModal } from '../frame/openers.ts';
import { activeProvider, chosenProvider, connections } from '../social-data.ts';
import './providers.css';

export const profileLabel = (account: SocialConnection) =>
  dotted(providerLabel(account.provider), connectionName(account));

const LOOKS = new Map<string, { icon: LucideIcon; color: string }>([
  ['facebook', { icon: ThumbsUp, color: '#1877f2' }],
  ['instagram', { icon: Camera, color: '#e1306c' }],
  ['messenger', { icon: MessagesSquare, color: '#8b5cf6' }],
  ['threads', { icon: AtSign, color: '#b7791f' }],
  ['tiktok', { icon: Music2, color: '#ea580c' }],
  ['linkedin', { icon: BriefcaseBusiness, color: '#0891b2' }],
  ['x', { icon: Hash, color: '#64748b' }],
  ['whatsapp', { icon: MessageCircle, color: '#16a34a' }],
]);

/**
 * The lookup is by exact key, so 'x' gives Hash, while 'X' or an unlisted provider falls back to
 * the globe. Callers can therefore destructure the result without a check.
 */
export const providerLook = (provider: string) => LOOKS.get(provider) ?? { icon: Globe, color: '#64748b' };

export const connectionStatuses = vocabulary({
  connected: ['Connected', 'Imeunganishwa', 'success'],
  reauth_required: ['Needs reconnection', 'Iunganishwe upya', 'warning'],
});

export function ProviderDot({ provider }: { provider: string }) {
  return <span class="provider-dot" data-provider={provider} style={{ '--provider': providerLook(provider).color }} />;
}

export function ProviderIcon({ provider }: { provider: string }) {
  // The capitalised alias is required: JSX reads a lowercase `icon` as an HTML tag name, not as a
  // component.
  const { icon: Icon, color } = providerLook(provider);
  return (
    <span
      class="provider-icon"
      role="img"
      aria-label={providerLabel(provider)}
      title={providerLabel(provider)}
      style={{ '--provider': color }}
    >
      <Icon size={16} aria-hidden="true" />
    </span>
  );
}

interface ChipProps {
  provider?: string;
  /**
   * Left out for a chip that performs an action. With undefined there is no aria-pressed
   * attribute, while false still marks the chip as a toggle that is off.
   */
  pressed?: boolean;
  onClick: () => unknown;
  children: ComponentChildren;
}

export function ProviderChip({ provider, pressed, onClick, children }: ChipProps) {
  // The extra arrow keeps the click event from reaching the callback as an argument.
  return (
    <button type="button" class="provider-chip" aria-pressed={pressed} onClick={() => onClick()}>
      {provider && <ProviderDot provider={provider} />}
      {children}
    </button>
  );
}

export function ProfileChips() {
  // Keyed by provider, not by connection: with two Facebook profiles, either chip sets 'facebook'
  // and both then show as pressed.
  const choice = (provider: string) => ({
    pressed: activeProvider.value === provider,
    onClick: () => (chosenProvider.value = provider),
  });
  return (
    <div class="provider-chips profile-chips" role="group" aria-label={lang('Profiles', 'Akaunti')}>
      <ProviderChip {...choice('all')}>{lang('All Profiles', 'Akaunti Zote')}</ProviderChip>
      {connections().data?.map((connection) => (
        <ProviderChip key={connection.connectionId} provider={connection.provider} {...choice(connection.provider)}>
          <span class="truncate">{profileLabel(connection)}</span>
        </ProviderChip>
      ))}
      <ProviderChip onClick={smOpenConnectProfileModal}>{lang('+ Add Profile', '+ Ongeza Akaunti')}</ProviderChip>
    </div>
  );
}
