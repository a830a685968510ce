const key = '5a'.repeat(32);

/** For tests: marks a PDF as encrypted with an unknown password. */
export function lockPdf(file: Buffer): Buffer {
  const lock = `/Encrypt<</Filter/Standard/V 1/R 2/P -4/O<${key}>/U<${key}>>>/ID[<${key}><${key}>]`;
  const text = file.toString('latin1');
  return Buffer.from(text.replace(/trailer<</, `trailer<<${lock}`), 'latin1');
}
