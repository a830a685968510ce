import { nameCableFromObject } from '../../core/display/cableLabelFromObject.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameIssue } from '../../core/display/nameIssue.ts';
import type { ObjectRemainingWork, RemainingWorkItem } from '../../offline/work/remainingWork.ts';
import { isBlockingWarning, isMarkerWarning } from '../../offline/work/workStatus.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

interface GroupedWarnings {
  readonly blocking: readonly string[];
  readonly others: readonly string[];
  /** Warnings about missing markers and labels, with the name of the cable. */
  readonly cables: readonly string[];
}

export type WarnedWork = Pick<ObjectRemainingWork, 'object' | 'warnings' | 'cables'>;

/** The warnings for one object as texts, without duplicates. */
export function groupWarnings(work: WarnedWork): GroupedWarnings {
  const { warnings } = work;
  const ofCables = warnings.filter(
    (warning) => isMarkerWarning(warning) && !isToldByCable(warning, warnings),
  );
  const ofWork = warnings.filter((warning) => !isMarkerWarning(warning));
  const blocking = unique(ofWork.filter(isBlockingWarning).map(nameBlockingWarning));
  const others = unique(ofWork.filter((warning) => !isBlockingWarning(warning)).map(nameWarning));
  return {
    blocking,
    others: others.filter((text) => !blocking.includes(text)),
    cables: unique(ofCables.map((warning) => describeCable(warning, work))),
  };
}

/** The warnings that lists show for an object, and that its own page repeats: only those that block the work. */
export function nameListedWarnings(warnings: readonly RemainingWorkItem[]): string[] {
  return unique(warnings.filter(isBlockingWarning).map(nameBlockingWarning));
}

function nameBlockingWarning(warning: RemainingWorkItem): string {
  return (warning.reason && translateFirst([`errors.${warning.reason}`])) || nameWarning(warning);
}

function nameWarning({ label }: RemainingWorkItem): string {
  const [, issue] = /^issueCodes\.(.+)/.exec(label) ?? [];
  return issue ? nameIssue(issue) : (translateFirst([label]) ?? label);
}

/**
 * Whether warnings about cables already cover this issue of the object. They are more exact, since they name the
 * cable.
 */
function isToldByCable({ label }: RemainingWorkItem, warnings: readonly RemainingWorkItem[]): boolean {
  const ofCables = warnings.filter(({ category, reason }) => category === 'MARKERS' && !reason);
  const isAboutLabels = (warning: RemainingWorkItem) => warning.label === 'remaining.physicalLabels';
  if (label === 'issueCodes.CABLE_LABEL_MISSING') return ofCables.some(isAboutLabels);
  return label === 'issueCodes.CABLE_LENGTH_MISSING' && ofCables.some((warning) => !isAboutLabels(warning));
}

function describeCable(warning: RemainingWorkItem, { object, cables }: WarnedWork): string {
  const cable = cables.find(({ id }) => id === warning.cableId);
  const name = cable ? nameCableFromObject(cable, object.id, cables) : cleanLabel(warning.context, '');
  const sides = (warning.missingSides ?? []).map((side) =>
    translate(side === 'A' ? 'offlineField.markerStart' : 'offlineField.markerEnd'),
  );
  return [name, sides.join(', ') || nameWarning(warning)].filter((part) => part !== '').join(' · ');
}

function unique(texts: readonly string[]): string[] {
  return [...new Set(texts)];
}
