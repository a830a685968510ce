import type { WorkObjectKind } from '../../core/contracts/work.ts';

export type Block =
  | 'bundle layout'
  | 'cables'
  | 'comments'
  | 'directions'
  | 'evs'
  | 'kvz cassettes'
  | 'kvz checklist'
  | 'muffe checklist'
  | 'photos'
  | 'pop installation'
  | 'splice card'
  | 'splice plan'
  | 'trace';

export interface View {
  readonly kind: WorkObjectKind;
  readonly isHouseDistribution: boolean;
  /** The section that the URL asks for. If absent, everything is shown. */
  readonly section?: string;
  /** The part of the object that is open; absent if the whole object is open. */
  readonly part?: 'cable' | 'assignment';
}

/** Returns the blocks in the view of an object, from top to bottom. */
export function chooseBlocks(view: View): Block[] {
  const { kind, section, part } = view;
  return blocks
    .filter(({ sections }) => section === undefined || sections.includes(section))
    .filter((block) => block.kinds === undefined || block.kinds.includes(kind))
    .filter((block) => block.parts === undefined || block.parts.includes(part))
    .filter(({ name }) => name !== 'splice plan' || !view.isHouseDistribution)
    .filter(({ name }) => name !== 'evs' || section !== undefined)
    .map(({ name }) => name);
}

interface BlockRule {
  readonly name: Block;
  /** The sections that contain the block. */
  readonly sections: readonly string[];
  /** All kinds if absent. */
  readonly kinds?: readonly WorkObjectKind[];
  /**
   * The block is only shown while one of these parts is open; `undefined` stands for the whole object. If absent,
   * the block is always shown.
   */
  readonly parts?: readonly View['part'][];
}

const noPart = [undefined] as const;

const blocks: readonly BlockRule[] = [
  { name: 'bundle layout', sections: ['cables'], kinds: ['Kvz'], parts: noPart },
  { name: 'cables', sections: ['cables'], kinds: ['Kvz'], parts: [undefined, 'cable'] },
  { name: 'kvz checklist', sections: ['checklist'], kinds: ['Kvz'], parts: noPart },
  { name: 'kvz cassettes', sections: ['cassettes'], kinds: ['Kvz'], parts: noPart },
  { name: 'muffe checklist', sections: ['checklist'], kinds: ['Muffe'], parts: noPart },
  { name: 'directions', sections: ['works'], kinds: ['Muffe'], parts: noPart },
  { name: 'cables', sections: [], kinds: ['Muffe'], parts: ['cable'] },
  { name: 'pop installation', sections: ['installation'], kinds: ['Pop'], parts: noPart },
  { name: 'cables', sections: ['cables'], kinds: ['Pop'], parts: [undefined, 'cable'] },
  { name: 'evs', sections: ['evs'], kinds: ['Pop'], parts: noPart },
  { name: 'splice card', sections: [], parts: ['assignment'] },
  { name: 'splice plan', sections: ['splice-map'], kinds: ['Muffe'], parts: noPart },
  { name: 'splice plan', sections: ['splice-plan'], kinds: ['Pop'], parts: noPart },
  { name: 'trace', sections: ['trace'] },
  {
    name: 'photos',
    // Every section with photo buttons needs the photo block, which handles the photos started there.
    sections: [
      'photos',
      'checklist',
      'cassettes',
      'works',
      'evs',
      'splice-map',
      'splice-plan',
      'installation',
    ],
  },
  { name: 'comments', sections: ['comments'] },
];
