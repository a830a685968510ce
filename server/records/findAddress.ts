interface Place {
  readonly latitude: number;
  readonly longitude: number;
}

/** Where the streets of the demo company's towns begin. */
const streets: Readonly<Record<string, Place>> = {
  'Am Anger': { latitude: 52.5052, longitude: 13.4064 },
  Auenstraße: { latitude: 52.5008, longitude: 13.4011 },
  Bahnhofstraße: { latitude: 52.4998, longitude: 13.3996 },
  Dorfring: { latitude: 52.4, longitude: 13.1 },
  Gartenstraße: { latitude: 52.5049, longitude: 13.4066 },
  Lindenallee: { latitude: 52.5051, longitude: 13.4068 },
  Mühlenweg: { latitude: 52.5372, longitude: 13.4498 },
  Südring: { latitude: 52.5346, longitude: 13.4462 },
  Uferweg: { latitude: 52.5001, longitude: 13.4002 },
  Wiesenweg: { latitude: 52.5021, longitude: 13.4029 },
};

/** Finds the coordinates of an address. Houses with higher numbers are further along the street. */
export function findAddress(address: string): Place | undefined {
  const [, street = '', number] = /^(\D+?)\s+(\d+)/.exec(address.trim()) ?? [];
  const start = streets[street];
  if (start === undefined) return undefined;
  const distance = Number(number) / 20_000;
  return {
    latitude: Number((start.latitude + distance).toFixed(6)),
    longitude: Number((start.longitude + distance).toFixed(6)),
  };
}
