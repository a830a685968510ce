import evsDrawer from './images/evs-drawer.svg';
import odfRack from './images/odf-rack.svg';
import spliceCassette from './images/splice-cassette.svg';

/** Drawings of the equipment in front of the crew: the rack, a drawer of the rack, and a cassette in the drawer. */
export const EQUIPMENT_IMAGES = { odf: odfRack, drawer: evsDrawer, cassette: spliceCassette } as const;
export type EquipmentKind = keyof typeof EQUIPMENT_IMAGES;
