/*
 * Keeps a debug log in React state and shares it through a context where __STAGING__ is set;
 * elsewhere the children are rendered bare. Code outside React calls the service, which forwards
 * to the logger that the mounted log registers in an effect, so both ways end in the same list.
 * What reaches the service before that registration is dropped.
 */
import { createContext, type ReactNode, useCallback, useEffect, useMemo, useState } from 'react';

const MAX_ENTRIES = 100;

interface StagingLogEntry {
  readonly id: string;
  readonly timestamp: number;
  readonly message: string;
  readonly context: unknown;
  readonly error?: string;
}

type LogMessage = (message: string, context?: unknown, error?: unknown) => void;

class StagingDebuggerServiceClass {
  logFn: LogMessage | undefined;

  setLogger(logFn: LogMessage): void {
    this.logFn = logFn;
  }
  log(message: string, context?: unknown, error?: unknown): void {
    this.logFn?.(message, context, error);
  }
}

/** Writes into the staging build's log from anywhere; silent in other builds. */
export const StagingDebuggerService = new StagingDebuggerServiceClass();

export const StagingDebuggerContext = createContext<{
  readonly logMessage: LogMessage;
  readonly logs: readonly StagingLogEntry[];
  clearLogs(): void;
}>({ logMessage: () => {}, logs: [], clearLogs: () => {} });

/**
 * Puts the new entry first and keeps at most 99 earlier ones, so a list of 100 loses its oldest.
 * The given list is not changed, as a React state update needs.
 */
export const withEntry = (
  logs: readonly StagingLogEntry[],
  message: string,
  context?: unknown,
  error?: unknown,
): readonly StagingLogEntry[] => {
  // An Error gives its message and another truthy value its string form; a falsy one, such as 0,
  // leaves the entry without error text.
  const text = error instanceof Error ? error.message : error ? String(error) : undefined;
  const entry = { id: Math.random().toString(36).slice(2), timestamp: Date.now(), message, context, error: text };
  return [entry, ...logs.slice(0, MAX_ENTRIES - 1)];
};

function StagingLog({ children }: { readonly children: ReactNode }) {
  const [logs, setLogs] = useState<readonly StagingLogEntry[]>([]);
  const logMessage = useCallback<LogMessage>((message, context, error) => {
    console.log(`[StagingDebug] ${message}`, context, error);
    setLogs((known) => withEntry(known, message, context, error));
  }, []);
  useEffect(() => StagingDebuggerService.setLogger(logMessage), [logMessage]);
  // logMessage keeps its identity, so the consumers get a new value only when the logs change.
  const value = useMemo(() => ({ logMessage, logs, clearLogs: () => setLogs([]) }), [logMessage, logs]);
  return <StagingDebuggerContext.Provider value={value}>{children}</StagingDebuggerContext.Provider>;
}

export const StagingDebuggerProvider = ({ children }: { readonly children: ReactNode }) =>
  __STAGING__ ? <StagingLog>{children}</StagingLog> : children;
