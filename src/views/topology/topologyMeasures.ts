/** All measures are in pixels at 100 % zoom. */
export const TOPOLOGY_NODE_WIDTH = 226;
export const TOPOLOGY_NODE_HEIGHT = 86;
/** Between two columns. */
export const TOPOLOGY_LEVEL_GAP = 168;
/** Between two cards of a column. */
export const TOPOLOGY_ROW_GAP = 32;
export const TOPOLOGY_MARGIN_X = 48;
export const TOPOLOGY_MARGIN_Y = 48;
/** Between the network and the nodes without cables. */
export const TOPOLOGY_ORPHAN_GAP = 72;
/** Space for the heading above the nodes without cables. */
export const TOPOLOGY_ORPHAN_HEADER = 44;
