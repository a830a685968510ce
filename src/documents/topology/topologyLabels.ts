import type { FieldValues } from '../../core/contracts/editing.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { translateFirst } from '../../translations/translate.ts';
import { formatSourceValue } from '../workspace/sourceFields.ts';

interface Labelled {
  readonly kind?: string | null | undefined;
  readonly type?: string | null | undefined;
  readonly fields: FieldValues;
}

/** Names the kind of an object or the type of a connection. */
export function topologyKindLabel({ kind, type }: Pick<Labelled, 'kind' | 'type'>): string {
  const code = kind ?? type ?? '';
  return translateFirst([`topology.kinds.${code}`]) ?? code;
}

export function topologyItemLabel(item: Labelled): string {
  const { cableDesignation, designation, number } = item.fields;
  return cleanLabel(cableDesignation ?? designation ?? number, topologyKindLabel(item));
}

export function topologyTitle(item: Labelled): string {
  return joinOwner(joinKind(topologyKindLabel(item), topologyItemLabel(item)), item);
}

/**
 * Names an item for a list. A connection is named after its cable, with its type apart, since most have the same
 * type.
 */
export function nameInList(item: Labelled): { readonly title: string; readonly type?: string } {
  if (!item.type) return { title: topologyTitle(item) };
  const [type, name] = [topologyKindLabel(item), topologyItemLabel(item)];
  return { title: joinOwner(name, item), ...(name !== type && { type }) };
}

function joinOwner(title: string, { fields: { ownerDesignation } }: Labelled): string {
  return ownerDesignation ? `${title} · ${ownerDesignation}` : title;
}

/** Names an object in enough detail to distinguish it from others of the same name. */
export function topologyOptionLabel(item: Labelled & { readonly category: string }): string {
  const { ownerDesignation, schachtNumber } = item.fields;
  return [topologyItemLabel(item), ownerDesignation, schachtNumber, topologyStateLabel(item.category)]
    .filter(Boolean)
    .join(' · ');
}

export function topologyStateLabel(state: string): string {
  return translateFirst([`topology.states.${state}`]) ?? state;
}

/** Formats a value, which can also be a list, usually of cables. */
export function formatTopologyValue(name: string, value: unknown, locale: string): string {
  if (Array.isArray(value))
    return value.map((member) => formatTopologyValue(name, member, locale)).join('; ');
  if (typeof value !== 'object' || value === null) return formatSourceValue(name, value, locale);
  const { cableDesignation, status } = value as FieldValues;
  return [cableDesignation, typeof status === 'string' && topologyStateLabel(status)]
    .filter(Boolean)
    .join(' · ');
}

export function topologyReasonLabel(code: string): string {
  return translateFirst([`topology.reasons.${code}`, `recognition.reasons.${code}`]) ?? code;
}
