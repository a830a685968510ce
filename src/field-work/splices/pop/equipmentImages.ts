import evsDrawer from './images/evs-drawer.svg';
import odfRack from './images/odf-rack.svg';
import spliceCassette from './images/splice-cassette.svg';

/** Drawings of what a crew has in front of it: the rack, a drawer of it, and a cassette in that. */
export const EQUIPMENT_IMAGES = { odf: odfRack, drawer: evsDrawer, cassette: spliceCassette } as const;
export type EquipmentKind = keyof typeof EQUIPMENT_IMAGES;
