import type { ImportKvz } from '../../src/core/contracts/importModel.ts';
import { joinMuffe } from '../../src/core/display/joinMuffe.ts';
import type { EvsLine } from './readEvsSpliceMap.ts';
import type { SpliceLine } from './readSpliceMap.ts';
import { keyOfTube, type Tube } from './Tube.ts';

/** Where the fibres of a tube end, followed from the POP. */
export interface Destination {
  readonly label: string;
  readonly kvz: ImportKvz | null;
  readonly isReserve: boolean;
}

/** The routes of the fibres from the POP through the closures. */
export class TubeRoutes {
  readonly #kvzs: ReadonlyMap<string, ImportKvz>;
  /** Rows of SpliceMap by the tube that arrives at the closure. */
  readonly #onward = new Map<string, SpliceLine>();
  readonly #destinations = new Map<string, Destination | null>();
  /** Rows of EVSSpliceMap by every tube on the route from the POP. */
  readonly #evsLines = new Map<string, EvsLine>();

  constructor(kvzs: readonly ImportKvz[], spliceLines: readonly SpliceLine[], evsLines: readonly EvsLine[]) {
    this.#kvzs = new Map(kvzs.map((kvz) => [kvz.key, kvz]));
    for (const line of spliceLines) if (line.source) this.#onward.set(keyOfTube(line.source), line);
    for (const line of evsLines) {
      for (const tube of this.#follow(line.tube)) this.#evsLines.set(keyOfTube(tube), line);
    }
  }

  /** Returns the row of EVSSpliceMap that decides about the fibres in a tube. */
  evsLineOf(tube: Tube): EvsLine | undefined {
    return this.#evsLines.get(keyOfTube(tube));
  }

  destinationOf(tube: Tube): Destination | null {
    const way: string[] = [];
    let destination: Destination | null = null;
    for (const here of this.#follow(tube)) {
      const known = this.#destinations.get(keyOfTube(here));
      destination = known === undefined ? this.#endOf(here) : known;
      way.push(keyOfTube(here));
      if (known !== undefined) break;
    }
    for (const key of way) this.#destinations.set(key, destination);
    return destination;
  }

  /** Yields the tube and those in which its fibres continue, closure by closure. */
  *#follow(tube: Tube): Generator<Tube> {
    const seen = new Set<string>();
    let here: Tube | null = tube;
    while (here !== null && !seen.has(keyOfTube(here))) {
      yield here;
      seen.add(keyOfTube(here));
      const line = this.#onward.get(keyOfTube(here));
      here = line?.kind === 'SPLICE' ? line.target : null;
    }
  }

  #endOf(tube: Tube): Destination | null {
    const kvz = this.#kvzs.get(tube.cable.endB.key);
    if (kvz) return { label: kvz.number, kvz, isReserve: false };
    const line = this.#onward.get(keyOfTube(tube));
    if (line === undefined || line.kind === 'SPLICE') return null;
    const place = joinMuffe(line.muffe.schachtNumber, line.muffe.designation);
    // A tube can be kept for a house without being spliced.
    const house = line.row.text('HouseDrop');
    return { label: house || place, kvz: null, isReserve: line.kind === 'RESERVE' && house === '' };
  }
}
