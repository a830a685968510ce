/** A project's passive network as it is drawn. */
export interface TopologyModel {
  readonly project: {
    readonly id: string;
    readonly name: string;
    readonly locality?: string | undefined;
    readonly status?: string | undefined;
  };
  readonly layout: TopologyLayout;
  /** POP by POP, their numbers ascending. */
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
  /** Of a POP. */
  readonly physicalType?: 'POP' | 'MFG' | undefined;
  /** Of a cabinet. */
  readonly housingType?: string | null | undefined;
  readonly rawStatus: string;
  readonly status: TopologyNodeStatus;
  readonly progressPercent: number | null;
  /** Of a POP or closure. */
  readonly spliceTotal?: number | undefined;
  readonly spliceCompleted?: number | undefined;
  /** Of a cabinet. */
  readonly plannedCassettes?: number | undefined;
  readonly installedCassettes?: number | undefined;
  /** Of a POP. */
  readonly installationCompleted?: boolean | undefined;
  readonly checklist: readonly TopologyChecklistItem[];
  /** Of a POP, ascending. */
  readonly evsNumbers: readonly number[];
}

export interface TopologyChecklistItem {
  readonly code: string;
  readonly labelKey: string;
  /** Shown when the key has no text. */
  readonly labelFallback: string;
  readonly completed: boolean;
  /** A queued operation says so that the server hasn't confirmed. */
  readonly pending: boolean;
}

export type TopologyEdgeType =
  'POP_TO_KVZ' | 'MUFFE_TO_POP' | 'MUFFE_TO_MUFFE' | 'MUFFE_TO_KVZ' | 'KVZ_TO_KVZ';

/** A cable between two nodes. */
export interface TopologyEdge {
  /** The cable's. */
  readonly id: string;
  readonly type: TopologyEdgeType;
  readonly sourceId: string;
  readonly targetId: string;
  readonly label: string;
  /** The end of the label that tells the cable from others; empty for most. */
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
  /** In metres, as exact as it was read. */
  readonly marker: number | string | null;
}

export type EvsSlotStatus = 'OCCUPIED' | 'RESERVE' | 'FREE' | 'CONFLICT';

export interface EvsPanel {
  /** The POP's id, ":" and the number. */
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

/** One side of a cassette: twelve fibres. */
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
  /** Everything that the source cable feeds, and its two ends. */
  readonly relatedNodeIds: readonly string[];
  /** Without the POP itself. */
  readonly relatedLabels: readonly string[];
}

export interface EvsSlotReserve {
  readonly cableId: string | null;
  readonly cableLabel: string;
  readonly tubeNumber: number;
  readonly note: string | null;
}

/** Where everything lies, in pixels before any zoom. */
export interface TopologyLayout {
  /** Column by column, then those without a cable. */
  readonly nodes: readonly TopologyLayoutNode[];
  readonly edges: readonly TopologyLayoutEdge[];
  readonly orphanNodes: readonly TopologyLayoutNode[];
  readonly nodeById: ReadonlyMap<string, TopologyLayoutNode>;
  /** A parent lies one column to the left of its child. */
  readonly parentMap: ReadonlyMap<string, readonly string[]>;
  readonly childrenMap: ReadonlyMap<string, readonly string[]>;
  /** Holds the nodes without a cable. */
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
  /** Of the top left corner. */
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  /** The column; -1 without a cable. */
  readonly level: number;
  readonly orphan: boolean;
}

export interface TopologyLayoutEdge extends TopologyEdge {
  /** The end nearer the POP. */
  readonly sourceNodeId: string;
  readonly targetNodeId: string;
  readonly path: string;
  readonly labelX: number;
  readonly labelY: number;
}

/** What belongs to the selected node. */
export interface TopologyHighlightSet {
  readonly nodeIds: ReadonlySet<string>;
  readonly edgeIds: ReadonlySet<string>;
  /** From the top of the chain down to the selected node. */
  readonly pathToPopIds: readonly string[];
}
