/** Coordinates in the demo company's town. Higher numbers are further out. */
export function placeOnMap(number: number) {
  return { latitude: 52.5 + number / 2000, longitude: Number((13.4 + number / 1500).toFixed(6)) };
}

export const nowhere = { latitude: null, longitude: null };
