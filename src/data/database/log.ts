const COLOUR_CODES = { black: 30, red: 31, green: 32, yellow: 33, blue: 34, magenta: 35, cyan: 36, white: 37 } as const;

/** One coloured console line: green for a success, red for a failure, yellow for a refusal. */
export function logWithColor(message: string, colour = 'blue'): void {
  const code = Object.hasOwn(COLOUR_CODES, colour)
    ? COLOUR_CODES[colour as keyof typeof COLOUR_CODES]
    : COLOUR_CODES.blue;
  console.info(`\u001b[${code}m${message}\u001b[0m`);
}
