/** The passive network of a project, with everything that its drawing shows. */
export interface TopologyModel {
  readonly project: {
    readonly id: string;
    readonly name: string;
    readonly locality?: string | undefined;
    readonly status?: string | undefined;
  };
  readonly layout: TopologyLayout;
  /** Grouped by POP, in ascending order of the EVS numbers. */
  readonly evsPanels: readonly EvsPanel[];
  readonly counts: {
    readonly pops: number;
    readonly muffen: number;
    readonly kvz: number;
    readonly cables: number;
  };
}

export type TopologyNodeKind = 'POP' | 'MUFFE' | 'KVZ';
export type TopologyNodeStatus = 'COMPLETED' | 'ISSUES' | 'IN_PROGRESS' | 'NOT_STARTED';

export interface TopologyNode {
  readonly id: string;
  readonly kind: TopologyNodeKind;
  readonly label: string;
  readonly subtitle?: string | undefined;
  readonly address: string;
  /** Only set for a POP. */
  readonly physicalType?: 'POP' | 'MFG' | undefined;
  /** Only set for a cabinet. */
  readonly housingType?: string | null | undefined;
  readonly rawStatus: string;
  readonly status: TopologyNodeStatus;
  readonly progressPercent: number | null;
  /** Only set for a POP or a closure. */
  readonly spliceTotal?: number | undefined;
  readonly spliceCompleted?: number | undefined;
  /** Only set for a cabinet. */
  readonly plannedCassettes?: number | undefined;
  readonly installedCassettes?: number | undefined;
  /** Only set for a POP. */
  readonly installationCompleted?: boolean | undefined;
  readonly checklist: readonly TopologyChecklistItem[];
  /** Numbers of a POP's EVS in ascending order. Empty for other nodes. */
  readonly evsNumbers: readonly number[];
}

export interface TopologyChecklistItem {
  readonly code: string;
  readonly labelKey: string;
  /** Shown if there is no text for `labelKey`. */
  readonly labelFallback: string;
  readonly completed: boolean;
  /** Whether the state comes from a queued operation that the server hasn't confirmed yet. */
  readonly pending: boolean;
}

export type TopologyEdgeType =
  'POP_TO_KVZ' | 'MUFFE_TO_POP' | 'MUFFE_TO_MUFFE' | 'MUFFE_TO_KVZ' | 'KVZ_TO_KVZ';

/** A cable between two nodes. */
export interface TopologyEdge {
  readonly id: string;
  readonly type: TopologyEdgeType;
  readonly sourceId: string;
  readonly targetId: string;
  readonly label: string;
  /** The mark with which `label` ends, to distinguish the cable from others. Usually empty. */
  readonly mark: string;
  readonly rezizCount: number | null;
  readonly cableColor: string | null;
  readonly lengthMeters: string | null;
  readonly isLoop: boolean;
  readonly isTransit: boolean;
  readonly markers: readonly TopologyCableMarker[];
}

export interface TopologyCableMarker {
  readonly side: string;
  /** In metres, without rounding. */
  readonly marker: number | string | null;
}

export type EvsSlotStatus = 'OCCUPIED' | 'RESERVE' | 'FREE' | 'CONFLICT';

export interface EvsPanel {
  /** Id of the POP and number of the EVS, separated by ":". */
  readonly key: string;
  readonly number: number;
  readonly popId: string;
  readonly popLabel: string;
  readonly slots: readonly EvsSlot[];
  readonly occupiedCount: number;
  readonly reserveCount: number;
  readonly freeCount: number;
  readonly conflictCount: number;
}

/** One position of an EVS: one side of a cassette, for twelve fibres. */
export interface EvsSlot {
  readonly cassette: number;
  readonly side: 'A' | 'B';
  readonly rezizStart: number;
  readonly rezizEnd: number;
  readonly status: EvsSlotStatus;
  readonly completed: boolean;
  readonly assignments: readonly EvsSlotAssignment[];
  readonly reserves: readonly EvsSlotReserve[];
}

export interface EvsSlotAssignment {
  readonly id: string;
  readonly cableId: string | null;
  readonly cableLabel: string;
  readonly sourceTube: number;
  readonly fibers: number;
  readonly completed: boolean;
  /** Both ends of the source cable, and all nodes that the cable feeds. */
  readonly relatedNodeIds: readonly string[];
  /** Names of the related nodes, without the POP itself. */
  readonly relatedLabels: readonly string[];
}

export interface EvsSlotReserve {
  readonly cableId: string | null;
  readonly cableLabel: string;
  readonly tubeNumber: number;
  readonly note: string | null;
}

/** Positions of everything in the drawing, in pixels at 100 % zoom. */
export interface TopologyLayout {
  /** Ordered by column, with the nodes without cables at the end. */
  readonly nodes: readonly TopologyLayoutNode[];
  readonly edges: readonly TopologyLayoutEdge[];
  readonly orphanNodes: readonly TopologyLayoutNode[];
  readonly nodeById: ReadonlyMap<string, TopologyLayoutNode>;
  /** Parents by node id. A parent is one column to the left of its child. */
  readonly parentMap: ReadonlyMap<string, readonly string[]>;
  readonly childrenMap: ReadonlyMap<string, readonly string[]>;
  /** Area of the nodes without cables. */
  readonly orphanZone: { readonly y: number; readonly height: number } | null;
  readonly bounds: {
    readonly minX: number;
    readonly minY: number;
    readonly maxX: number;
    readonly maxY: number;
    readonly width: number;
    readonly height: number;
  };
}

export interface TopologyLayoutNode extends TopologyNode {
  /** Position of the top left corner. */
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  /** The node's column, or -1 if it has no cable. */
  readonly level: number;
  readonly orphan: boolean;
}

export interface TopologyLayoutEdge extends TopologyEdge {
  /** The end nearer to the POP, or the upper one if both are in the same column. */
  readonly sourceNodeId: string;
  readonly targetNodeId: string;
  readonly path: string;
  readonly labelX: number;
  readonly labelY: number;
}

/** Everything that is highlighted for the selected node. */
export interface TopologyHighlightSet {
  readonly nodeIds: ReadonlySet<string>;
  readonly edgeIds: ReadonlySet<string>;
  /** From the POP, or from the leftmost known parent, to the selected node. */
  readonly pathToPopIds: readonly string[];
}
