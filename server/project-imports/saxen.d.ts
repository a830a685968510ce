/**
 * Declares types for the saxen XML parser. Both `ns` and `on` return the parser for chaining, and
 * `on` derives the handler's parameters from the event name.
 */
declare module 'saxen' {
  type Decode = (text: string) => string;

  interface Handlers {
    error: (error: Error) => void;
    openTag: (name: string, attributes: () => Readonly<Record<string, string>>, decode: Decode) => void;
    text: (text: string, decode: Decode) => void;
    cdata: (text: string) => void;
    closeTag: (name: string) => void;
  }

  export class Parser {
    ns(prefixes: Readonly<Record<string, string>>): this;
    on<Event extends keyof Handlers>(event: Event, handle: Handlers[Event]): this;
    parse(xml: string): void;
  }
}
