/** Draws a street cabinet with an open door, as a subject for test photos. */
export async function drawCabinet(number: number, width = 1600, height = 1200): Promise<Blob> {
  const surface = new OffscreenCanvas(width, height);
  const pen = surface.getContext('2d');
  if (!pen) throw new Error('No drawing surface');
  pen.scale(width / 1600, height / 1200);
  const box = (color: string, x: number, y: number, across: number, down: number) => {
    pen.fillStyle = color;
    pen.fillRect(x, y, across, down);
  };
  box(`hsl(${200 + number * 9} 34% 72%)`, 0, 0, 1600, 760);
  box('#8d8a80', 0, 760, 1600, 440);
  box('#5f6b66', 420, 220, 760, 760);
  box('#d9ddd6', 450, 250, 700, 700);
  for (let row = 0; row < 6; row += 1) {
    box('#2c3633', 490, 290 + row * 106, 620, 76);
    for (let port = 0; port < 12; port += 1) {
      const isSpliced = (port + row * 12) % 7 < number % 7;
      box(isSpliced ? '#f2b632' : '#6d7a75', 506 + port * 50, 312 + row * 106, 34, 32);
    }
  }
  return surface.convertToBlob({ type: 'image/jpeg', quality: 0.85 });
}
