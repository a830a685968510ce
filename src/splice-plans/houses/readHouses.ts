import type { HouseDrop } from '../../core/contracts/houseDrop.ts';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { translate } from '../../translations/translate.ts';
import { nameHouses } from '../../views/trace/nameHouses.ts';
import { tubeKey } from '../../views/trace/tubes.ts';
import type { UnlitPoint } from '../light/joinUnlit.ts';

type Tube = Pick<PlanningTube, 'connectionId' | 'number'>;

/** The houses that tubes lead into at a closure. Its plans hold those tubes as free or in reserve. */
export interface Houses {
  /** For beside a tube's name; undefined for most. */
  readonly describe: (tube: Tube) => string | undefined;
  /** Those that lose their light when these tubes are spliced. */
  readonly listTaken: (tubes: readonly Tube[]) => readonly UnlitPoint[];
}

/** From what is documented of them, and the cables of the closure. */
export function readHouses(drops: readonly HouseDrop[], cables: readonly PlanningCable[]): Houses {
  const houses = nameHouses(drops, cables);
  const find = ({ connectionId, number }: Tube) => houses.get(tubeKey({ cableId: connectionId, number }));
  return {
    describe(tube) {
      const house = find(tube);
      return house && translate('planningFlow.houseDrop', { house });
    },
    listTaken: (tubes) =>
      tubes.flatMap((tube) => {
        const house = find(tube);
        const cable = cables.find(({ id }) => id === tube.connectionId);
        const place = { cable, among: cables, numbers: [tube.number] };
        return house ? [{ endpoint: { id: house, label: house, address: null }, tubes: place }] : [];
      }),
  };
}
