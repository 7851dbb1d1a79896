/*
 * Maps a stage id to its lucide icon, drawn at one size and hidden from screen readers; an id with
 * no entry, such as a newly added stage, gets the Cog.
 */
import {
  ArrowLeftRight,
  Blend,
  Bomb,
  Cog,
  DoorOpen,
  Fuel,
  type LucideIcon,
  Pickaxe,
  Scale,
  Tractor,
  Truck,
} from 'lucide-preact';

const ICONS: Partial<Record<string, LucideIcon>> = {
  'quarry-blasting': Bomb,
  'quarry-activity': Pickaxe,
  mixing: Blend,
  'stock-moves': ArrowLeftRight,
  weighbridge: Scale,
  'gate-passes': DoorOpen,
  deliveries: Truck,
  'equipment-cards': Tractor,
  fuel: Fuel,
};

export function StagePicture({ id }: { id: string }) {
  const Icon = ICONS[id] ?? Cog;
  return <Icon size={28} strokeWidth={1.5} aria-hidden />;
}
