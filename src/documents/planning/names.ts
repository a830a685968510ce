import type { ListedProposal } from '../../core/contracts/documentPlanning.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import type { MentionedCable } from '../../core/display/nameMentionedCable.ts';
import { type CableReach, tubeWord } from '../../core/display/nameTube.ts';
import { translate } from '../../translations/translate.ts';

interface Tube {
  readonly number: number | null;
  readonly rezizCount: number;
  readonly connection: CableReach & MentionedCable;
}

/** Names a tube on the incoming ("hk") or outgoing ("bd") side of a splice, as in "C1 · HK-Bd 4 · 12F". */
export function nameProposedTube(
  { number, rezizCount, connection }: Tube,
  side: 'hk' | 'bd',
  nameCable: (cable: MentionedCable) => string,
): string {
  const tube = [
    tubeWord(connection, side === 'hk' ? 'source' : 'target'),
    number ?? '—',
    '·',
    `${rezizCount}F`,
  ];
  return `${nameCable(connection)} · ${tube.join('\u00a0')}`;
}

interface Owner {
  readonly muffe?: {
    readonly designation: string;
    readonly schacht: { readonly number: string; readonly address: string };
  } | null;
  readonly pop?: { readonly designation: string } | null;
}

/** Names the closure or POP that a plan belongs to. */
export function nameOwner({ muffe, pop }: Owner): string {
  const parts = muffe ? [muffe.schacht.number, muffe.designation, muffe.schacht.address] : [pop?.designation];
  return joinNames(parts) || translate(`projectAudit.kinds.${muffe ? 'Muffe' : 'Pop'}`);
}

/** Joins the names, without empty ones and record ids. */
export function joinNames(parts: readonly (string | null | undefined)[]): string {
  return parts
    .map((part) => cleanLabel(part, ''))
    .filter(Boolean)
    .join(' · ');
}

/** Names the kind of splice or reserve that a proposal creates when it is accepted. */
export function nameKind(kind: ListedProposal['proposalKind']): string {
  const texts = {
    PAIR: 'planning.muffeSplice',
    EVS: 'planning.popSplice',
    RESERVE: 'planning.kind.RESERVE',
  } as const;
  return translate(texts[kind]);
}
