/** The web searches of the whole instance over a period. */
export interface SearchUsage {
  totals: {
    searches: number;
    /** Outgoing requests, including retries and redirects. */
    upstream_requests: number;
    failed: number;
    /** The total of all searches. */
    duration_ms: number;
  };
  /** The oldest day first. */
  daily: { day: string; succeeded: number; failed: number }[];
  providers: SearchProviderUsage[];
  /** Null if nothing has been recorded yet. */
  tracking_since: string | null;
}

export interface SearchProviderUsage {
  provider: string;
  searches: number;
  succeeded: number;
  failed: number;
  upstream_requests: number;
  result_count: number;
}

export interface TokenUsage {
  totals: {
    total_tokens: number;
    prompt_tokens: number;
    completion_tokens: number;
    requests: number;
    /** Part of the prompt tokens. */
    cached_tokens: number;
    /** Part of the completion tokens. */
    reasoning_tokens: number;
    failed: number;
    /** The number of requests whose response included a token count. */
    with_usage: number;
  };
  /** The oldest day first. */
  daily: { day: string; prompt_tokens: number; completion_tokens: number }[];
  models: ModelTokenUsage[];
  tracking_since: string | null;
}

export interface ModelTokenUsage {
  model: string;
  /** "chat" for the assistant; anything else is the Journal. */
  source: string;
  requests: number;
  prompt_tokens: number;
  completion_tokens: number;
  total_tokens: number;
  with_usage: number;
}

export interface StorageUsage {
  /** The sum of all known sizes. */
  total_bytes: number;
  files: { label: string; bucket: string; size_bytes: number; object_count: number }[];
  databases: { name: string; size_bytes: number | null }[];
}
