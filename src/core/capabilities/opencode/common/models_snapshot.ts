/** Made by scripts/models_snapshot.ts. A row is provider|model|name|context|input|output, in tokens. */
export const snapshot: string = `
302ai|MiniMax-M1||1000000||128000
302ai|MiniMax-M2||1000000||128000
302ai|MiniMax-M2.1||204800||131072
302ai|MiniMax-M2.5||204800||131072
302ai|MiniMax-M2.7||204800||131072
302ai|MiniMax-M3||1048576||512000
302ai|MiniMax-M3.1-Flash||1000000||512000
302ai|claude-fable-5|Claude Fable 5|1000000||128000
302ai|claude-fable-5-1|Claude Fable 5.1|1000000||128000
302ai|claude-haiku-4-5||200000||64000
302ai|claude-haiku-4-5-20251001||200000||64000
302ai|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
302ai|claude-opus-4-1-20250805||200000||32000
302ai|claude-opus-4-1-20250805-thinking||200000||32000
302ai|claude-opus-4-5-20251101||200000||64000
302ai|claude-opus-4-6||1000000||128000
302ai|claude-opus-4-7||1000000||128000
302ai|claude-opus-4-7-thinking||1000000||128000
302ai|claude-opus-4-8|Claude Opus 4.8|1000000||128000
302ai|claude-opus-5|Claude Opus 5|1000000||128000
302ai|claude-opus-5-5|Claude Opus 5.5|1000000||128000
302ai|claude-opus-5-thinking||1000000||128000
302ai|claude-sonnet-4-5-20250929||200000||64000
302ai|claude-sonnet-4-5-20250929-thinking||200000||64000
302ai|claude-sonnet-4-6||1000000||64000
302ai|claude-sonnet-4-6-thinking||1000000||64000
302ai|claude-sonnet-5|Claude Sonnet 5|1000000||128000
302ai|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
302ai|deepseek-flash|DeepSeek V4.1 Flash|1000000||384000
302ai|deepseek-v3.2||128000||8192
302ai|deepseek-v3.2-thinking|DeepSeek-V3.2-Thinking|128000||128000
302ai|doubao-seed-1-6-thinking-250715||256000||16000
302ai|doubao-seed-1-6-vision-250815||256000||32000
302ai|doubao-seed-1-8-251215||224000||64000
302ai|gemini-2.0-flash-lite||2000000||8192
302ai|gemini-2.5-flash||1000000||65536
302ai|gemini-2.5-flash-image||32768||32768
302ai|gemini-2.5-flash-lite-preview-09-2025||1000000||65536
302ai|gemini-2.5-flash-nothink||1000000||65536
302ai|gemini-2.5-flash-preview-09-2025||1000000||65536
302ai|gemini-2.5-pro||1000000||65536
302ai|gemini-3-flash-preview||1000000||65536
302ai|gemini-3-pro-image-preview||32768||32768
302ai|gemini-3-pro-preview||1000000||64000
302ai|gemini-3.1-flash-image-preview||131072||32768
302ai|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
302ai|gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
302ai|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
302ai|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
302ai|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
302ai|gemini-3.5-flash-thinking||1048576||65536
302ai|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
302ai|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
302ai|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
302ai|gemini-4-argon|Gemini 4 Argon|1048576||65536
302ai|glm-4.5|GLM-4.5|131072||98304
302ai|glm-4.5v|GLM-4.5V|64000||16384
302ai|glm-4.6||204800||131072
302ai|glm-4.6v|GLM-4.6V|128000||32768
302ai|glm-4.7||204800||131072
302ai|glm-5||204800||131072
302ai|glm-5-turbo||200000||131072
302ai|glm-5.1|GLM-5.1|200000||131072
302ai|glm-5.2|GLM-5.2|1000000||131072
302ai|glm-5.3|GLM-5.3|1000000||131072
302ai|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
302ai|glm-5v-turbo|GLM-5V-Turbo|200000||131072
302ai|gpt-4.1||1047576||32768
302ai|gpt-4.1-mini||1047576||32768
302ai|gpt-4.1-nano||1047576||32768
302ai|gpt-4o||128000||16384
302ai|gpt-5||400000|272000|128000
302ai|gpt-5-mini||400000|272000|128000
302ai|gpt-5-pro||400000|272000|272000
302ai|gpt-5-thinking||400000|272000|128000
302ai|gpt-5.1||400000|272000|128000
302ai|gpt-5.1-chat-latest||128000||16384
302ai|gpt-5.2||400000|272000|128000
302ai|gpt-5.2-chat-latest||128000||16384
302ai|gpt-5.3-chat-latest|GPT-5.3 Chat (latest)|128000||16384
302ai|gpt-5.4||1050000|922000|128000
302ai|gpt-5.4-mini||400000|272000|128000
302ai|gpt-5.4-nano||400000|272000|128000
302ai|gpt-5.5|GPT-5.5|1050000|922000|128000
302ai|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
302ai|gpt-5.6-luna-pro||1050000|922000|128000
302ai|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
302ai|gpt-5.6-sol-pro||1050000|922000|128000
302ai|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
302ai|gpt-5.6-terra-pro||1050000|922000|128000
302ai|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
302ai|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
302ai|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
302ai|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
302ai|grok-4-1-fast-reasoning||2000000||30000
302ai|grok-4-fast-non-reasoning||2000000||30000
302ai|grok-4-fast-reasoning||2000000||30000
302ai|grok-4.1||200000||64000
302ai|grok-4.20-beta-0309-reasoning||2000000||30000
302ai|grok-4.3|Grok 4.3|1000000||30000
302ai|grok-4.5|Grok 4.5|500000||500000
302ai|grok-4.6|Grok 4.6|500000||500000
302ai|grok-4.7|Grok 4.7|500000||500000
302ai|kimi-k2-0905-preview||262144||262144
302ai|kimi-k2-thinking||262144||262144
302ai|kimi-k2.5|Kimi K2.5|262144||262144
302ai|kimi-k2.6|Kimi K2.6|262144||262144
302ai|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
302ai|kimi-k3|Kimi K3|1048576||1048576
302ai|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
302ai|ministral-14b-2512||128000||128000
302ai|mistral-large-2512||128000||128000
302ai|o3||200000||100000
302ai|qwen3-235b-a22b|Qwen3-235B-A22B|128000||16384
302ai|qwen3-235b-a22b-instruct-2507||128000||65536
302ai|qwen3-30b-a3b|Qwen3-30B-A3B|128000||8192
302ai|qwen3-coder-480b-a35b-instruct||262144||65536
302ai|qwen3-max-2025-09-23||258048||65536
302ai|qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
302ai|qwen3.5-plus|Qwen3.5 Plus|1000000||65536
302ai|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
302ai|qwen3.6-flash|Qwen3.6 Flash|1000000||65536
302ai|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
302ai|qwen3.7-max|Qwen3.7 Max|1000000||131072
302ai|qwen3.7-max-2026-06-08||1000000||131072
302ai|qwen3.7-plus|Qwen3.7 Plus|1000000||64000
302ai|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
302ai|qwen3.8-max|Qwen3.8 Max|1000000||131072
abacus|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|204800||131072
abacus|MiniMaxAI/MiniMax-M3|MiniMax-M3|1000000||131072
abacus|Qwen/QwQ-32B|QwQ 32B|32768||32768
abacus|Qwen/Qwen2.5-72B-Instruct|Qwen 2.5 72B Instruct|128000||8192
abacus|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B A22B Instruct|262144||8192
abacus|Qwen/Qwen3-32B|Qwen3 32B|131072||8192
abacus|Qwen/Qwen3-Coder-480B-A35B-Instruct|Qwen3-Coder 480B-A35B Instruct|262144||16384
abacus|Qwen/Qwen3.6-27B|Qwen3.6 27B|262144||8192
abacus|claude-3-7-sonnet-20250219|Claude Sonnet 3.7|200000||64000
abacus|claude-fable-5|Claude Fable 5|1000000||128000
abacus|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
abacus|claude-opus-4-1-20250805|Claude Opus 4.1|200000||32000
abacus|claude-opus-4-20250514|Claude Opus 4|200000||32000
abacus|claude-opus-4-5-20251101|Claude Opus 4.5|200000||64000
abacus|claude-opus-4-6|Claude Opus 4.6|200000||128000
abacus|claude-opus-4-7|Claude Opus 4.7|1000000||128000
abacus|claude-opus-4-8|Claude Opus 4.8|1000000||128000
abacus|claude-opus-5|Claude Opus 5|1000000||128000
abacus|claude-sonnet-4-20250514|Claude Sonnet 4|200000||64000
abacus|claude-sonnet-4-5-20250929|Claude Sonnet 4.5|200000||64000
abacus|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
abacus|claude-sonnet-5|Claude Sonnet 5|1000000||64000
abacus|deepseek-ai/DeepSeek-R1|DeepSeek R1|128000||8192
abacus|deepseek-ai/DeepSeek-V3.1-Terminus|DeepSeek V3.1 Terminus|128000||8192
abacus|deepseek-ai/DeepSeek-V3.2|DeepSeek V3.2|128000||8192
abacus|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||32768
abacus|deepseek-ai/DeepSeek-V4-Pro|DeepSeek V4 Pro|1000000||32768
abacus|deepseek/deepseek-v3.1|DeepSeek V3.1|128000||8192
abacus|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
abacus|gemini-2.5-flash-image|Nano Banana|32768||32768
abacus|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
abacus|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
abacus|gemini-3-pro-image|Nano Banana Pro|65536||32768
abacus|gemini-3-pro-image-preview|Nano Banana Pro Preview|65536||32768
abacus|gemini-3.1-flash-image|Nano Banana 2|1048576||32768
abacus|gemini-3.1-flash-image-preview|Nano Banana 2 Preview|1048576||32768
abacus|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
abacus|gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
abacus|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
abacus|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
abacus|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
abacus|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
abacus|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
abacus|google/gemma-4-31b-it|Gemma 4 31B IT|262144||131072
abacus|gpt-4.1|GPT-4.1|1047576||32768
abacus|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
abacus|gpt-4.1-nano|GPT-4.1 nano|1047576||32768
abacus|gpt-4o|GPT-4o|128000||16384
abacus|gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
abacus|gpt-4o-mini|GPT-4o mini|128000||16384
abacus|gpt-5|GPT-5|400000|272000|128000
abacus|gpt-5-codex|GPT-5-Codex|400000|272000|128000
abacus|gpt-5-mini|GPT-5 Mini|400000|272000|128000
abacus|gpt-5-nano|GPT-5 Nano|400000|272000|128000
abacus|gpt-5.1|GPT-5.1|400000|272000|128000
abacus|gpt-5.1-chat-latest|GPT-5.1 Chat Latest|400000||128000
abacus|gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
abacus|gpt-5.1-codex-max|GPT-5.1 Codex Max|400000|272000|128000
abacus|gpt-5.2|GPT-5.2|400000|272000|128000
abacus|gpt-5.2-chat-latest|GPT-5.2 Chat Latest|400000||128000
abacus|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
abacus|gpt-5.3-chat-latest|GPT-5.3 Chat Latest|400000||128000
abacus|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
abacus|gpt-5.3-codex-xhigh|GPT-5.3 Codex XHigh|400000|272000|128000
abacus|gpt-5.4|GPT-5.4|400000||128000
abacus|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
abacus|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
abacus|gpt-5.5|GPT-5.5|1000000||128000
abacus|gpt-5.6-luna|GPT-5.6 Luna|1000000||128000
abacus|gpt-5.6-sol|GPT-5.6 Sol|1000000||128000
abacus|gpt-5.6-terra|GPT-5.6 Terra|1000000||128000
abacus|grok-4-0709|Grok 4|256000||16384
abacus|grok-4-1-fast-non-reasoning|Grok 4.1 Fast (Non-Reasoning)|2000000||16384
abacus|grok-4-fast-non-reasoning|Grok 4 Fast (Non-Reasoning)|2000000||16384
abacus|grok-4.3|Grok 4.3|1000000||32768
abacus|grok-4.5|Grok 4.5|500000||32768
abacus|grok-4.6|Grok 4.6|500000||32768
abacus|grok-code-fast-1|Grok Code Fast 1|256000||16384
abacus|kimi-k2-turbo-preview|Kimi K2 Turbo Preview|256000||8192
abacus|kimi-k2.5|Kimi K2.5|262144||32768
abacus|llama-3.3-70b-versatile|Llama 3.3 70B Versatile|128000||32768
abacus|meta-llama/Llama-4-Maverick-17B-128E-Instruct-FP8|Llama 4 Maverick 17B Instruct|1048576||8192
abacus|meta-llama/Meta-Llama-3.1-405B-Instruct-Turbo|Llama 3.1 405B Instruct Turbo|128000||4096
abacus|meta-llama/Meta-Llama-3.1-8B-Instruct|Llama 3.1 8B Instruct|128000||4096
abacus|meta-llama/Meta-Llama-3.3-70B-Instruct|Llama-3.3-70B-Instruct|131072||8192
abacus|mimo-v2-pro|MiMo-V2-Pro|1048576||131072
abacus|moonshotai/Kimi-K2.6|Kimi K2.6|262144||262144
abacus|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
abacus|moonshotai/Kimi-K3|Kimi K3|1048576||1048576
abacus|muse-spark-1.1|Muse Spark 1.1|1000000||32000
abacus|muse-spark-1.2|Muse Spark 1.2|1048576||131072
abacus|o3||200000||100000
abacus|o3-mini||200000||100000
abacus|o3-pro||200000||100000
abacus|o4-mini||200000||100000
abacus|openai/gpt-oss-120b|GPT OSS 120B|128000||16384
abacus|qwen-2.5-coder-32b|Qwen 2.5 Coder 32B|128000||8192
abacus|qwen3-max|Qwen3 Max|131072||16384
abacus|qwen3.7-max|Qwen3.7 Max|1000000||64000
abacus|qwen3.8-max|Qwen3.8 Max|1000000||131072
abacus|route-llm|RouteLLM|128000||64000
abacus|thinkingmachines/Inkling|Inkling|262144||131072
abacus|zai-org/GLM-4.5|GLM-4.5|131072||96000
abacus|zai-org/GLM-4.6|GLM-4.6|202752||131072
abacus|zai-org/GLM-4.7|GLM-4.7|204800||131072
abacus|zai-org/GLM-5|GLM-5|204800||131072
abacus|zai-org/GLM-5.1|GLM-5.1|204800||131072
abacus|zai-org/GLM-5.2|GLM-5.2|1048576||131072
abacus|zai-org/glm-5|GLM-5|204800||131072
abliteratedllm|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
abliteratedllm|deepseek-v4.1-flash-1017-priority|DeepSeek V4.1 Flash 1017 Priority|1048576||1048576
abliteratedllm|deepseek-v4.1-flash-1017-ultrafast|DeepSeek V4.1 Flash 1017 Ultrafast|1048576||1048576
abliteratedllm|deepseek-v4.1-flash-original|DeepSeek V4.1 Flash (original)|1048576||1048576
abliteratedllm|deepseek-v4.1-flash-original-priority|DeepSeek V4.1 Flash (original) Priority|1048576||1048576
abliteratedllm|ember-1|Ember-1|1048576||1048576
abliteratedllm|glm-5.3|GLM-5.3|1048576||1048576
abliteratedllm|glm-5.3-fast|GLM-5.3 Fast|1048576||1048576
abliteratedllm|glm-5.3-flash|GLM-5.3-Flash|1048576||1048576
abliteratedllm|glm-5.3-flash-abliterated|GLM-5.3 Flash Abliterated|1048576||131072
abliteratedllm|glm-5.3-flash-priority|GLM-5.3-Flash Priority|1048576||1048576
abliteratedllm|glm-5.3-priority|GLM-5.3 Priority|1048576||1048576
abliteratedllm|kimi-k3|Kimi K3|1048576||1048576
abliteratedllm|kimi-k3-fast|Kimi K3 Fast|1048576||1048576
abliteratedllm|kimi-k3-priority|Kimi K3 Priority|1048576||1048576
abliteratedllm|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
abliteratedllm|kimi-k3.1-pro-priority|Kimi K3.1 Pro Priority|1048576||1048576
abliteratedllm|minimax-m3|MiniMax-M3|512000||512000
abliteratedllm|minimax-m3-priority|MiniMax-M3 Priority|512000||512000
abliteratedllm|muse-spark-open|Muse Spark Open|1048576||1048576
abliteratedllm|muse-spark-open-priority|Muse Spark Open Priority|1048576||1048576
abliteratedllm|qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||262144
abliteratedllm|qwen3.8-max|Qwen3.8 Max|262144||262144
abliteratedllm|qwen3.8-max-priority|Qwen3.8 Max Priority|262144||262144
abliteration-ai|abliterated-model|Abliterated Model|150000|150000|8192
abliteration-ai|abliterated-model-large|Abliterated Model Large|1000000|1000000|999990
abliteration-ai|abliterated-model-large-flash|Abliterated Model Large Flash|1048576|1048576|262144
abliteration-ai|abliterated-model-large-v2|Abliterated Model Large V2|1000000|1000000|999990
above|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
above|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
above|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
above|glm-5.2|GLM 5.2|1000000||131072
above|glm-5.2-fast|GLM 5.2 Fast|1000000||131072
above|glm-5.3-flash|GLM 5.3 Flash|1000000||131072
above|mimo-v2.6-flash|MiMo V2.6 Flash|1048576||131072
above|mimo-v2.6-pro|MiMo V2.6 Pro|1048576||131072
above|mimo-v2.6-pro-ultraspeed|MiMo V2.6 Pro UltraSpeed|1048576||131072
above|qwen3.8-max|Qwen 3.8 Max|1000000||32768
adaption|deepseek-v4-flash|DeepSeek V4 Flash 0731|1048576||384000
adaption|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|256000||32768
adaption|gemma-4-31b-it|Gemma 4 31B IT|256000||32768
adaption|glm-5.2|GLM-5.2|1048575||131072
adaption|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
adaption|qwen3.5-397b|Qwen3.5 397B-A17B|131072||65536
adaption|qwen3.8-27b|Qwen3.8 27B|262144||32768
adzuki|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
adzuki|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
adzuki|doubao-seed-2.0-lite|Seed 2.0 Lite|256000||32000
adzuki|doubao-seed-2.1-pro|Seed 2.1 Pro|1024000||256000
adzuki|glm-5.3|GLM-5.3|1000000||131072
adzuki|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
adzuki|kimi-k3|Kimi K3|1048576||1048576
adzuki|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
adzuki|mimo-v2.5|MiMo-V2.5|1048576||131072
adzuki|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
adzuki|minimax-m3|MiniMax-M3|1048576||512000
adzuki|qwen3.8-max|Qwen3.8 Max|1000000||131072
agentrouter|claude-opus-4-8|Claude Opus 4.8|1000000||128000
agentrouter|claude-opus-5|Claude Opus 5|1000000||128000
agentrouter|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
agentrouter|glm-5.3|GLM-5.3|1000000||131072
agentrouter|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
agnes|agnes-2.0-flash|Agnes 2.0 Flash|512000||65536
agnes|agnes-2.5-flash|Agnes 2.5 Flash|512000||65536
agnes|agnes-2.5-pro-alpha|Agnes 2.5 Pro Alpha|1000000||65536
agnes|agnes-3.0-flash|Agnes 3.0 Flash|512000||65536
ai-router|gpt-5.4|GPT-5.4|1050000|922000|128000
ai-router|gpt-5.5|GPT-5.5|1050000|922000|128000
ai-router|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
ai-router|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
ai-router|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
ai21|jamba-large|Jamba Large|256000||4096
ai21|jamba-mini|Jamba Mini|256000||4096
aiand|deepseek-ai/deepseek-v4-pro|DeepSeek V4 Pro|1048576||384000
aiand|deepseek-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
aiand|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
aiand|meta/muse-spark-open|Muse Spark Open|1048576||943718
aiand|moonshotai/kimi-k3|Kimi K3|1048576||131072
aiand|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||131072
aiand|motif-technologies/motif-3|Motif 3|262144||262144
aiand|openai/gpt-oss-120b|GPT OSS 120B|131072||32768
aiand|qwen/qwen3.6-27b|Qwen3.6 27B|262144||65536
aiand|qwen/qwen3.8-27b|Qwen3.8 27B|262144||32768
aiand|zai-org/glm-5.3|GLM-5.3|1048576||131072
aiand|zai-org/glm-5.3-flash|GLM-5.3-Flash|1048550||131072
aigrow|claude-fable-5.1|Claude Fable 5.1|1000000||128000
aigrow|claude-fable-5.2|Claude Fable 5.2|1000000||128000
aigrow|claude-opus-5.5|Claude Opus 5.5|1000000||128000
aigrow|claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
aigrow|gemini-4-argon|Gemini 4 Argon|1048576||32768
aigrow|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
aigrow|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
aigrow|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
aigrow|grok-4.7|Grok 4.7|500000||500000
aihubmix|alicloud-deepseek-v4-flash|DeepSeek V4 Flash (Alibaba Cloud)|1000000||384000
aihubmix|alicloud-deepseek-v4-pro|DeepSeek V4 Pro (Alibaba Cloud)|1000000||384000
aihubmix|alicloud-glm-5.1|GLM-5.1 (Alibaba Cloud)|200000||128000
aihubmix|claude-fable-5|Claude Fable 5|1000000||128000
aihubmix|claude-fable-5-1|Claude Fable 5.1|1000000||128000
aihubmix|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
aihubmix|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
aihubmix|claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
aihubmix|claude-opus-4-5-think|Claude Opus 4.5 Thinking|200000||64000
aihubmix|claude-opus-4-6|Claude Opus 4.6|1000000||128000
aihubmix|claude-opus-4-6-think|Claude Opus 4.6 Thinking|1000000||128000
aihubmix|claude-opus-4-7|Claude Opus 4.7|1000000||128000
aihubmix|claude-opus-4-7-think|Claude Opus 4.7 Thinking|1000000||128000
aihubmix|claude-opus-4-8|Claude Opus 4.8|1000000||128000
aihubmix|claude-opus-4-8-think|Claude Opus 4.8|1000000||128000
aihubmix|claude-opus-5|Claude Opus 5|1000000||128000
aihubmix|claude-opus-5-5|Claude Opus 5.5|1000000||128000
aihubmix|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
aihubmix|claude-sonnet-4-5-think|Claude Sonnet 4.5 Thinking|200000||64000
aihubmix|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
aihubmix|claude-sonnet-4-6-think|Claude Sonnet 4.6 Thinking|1000000||64000
aihubmix|claude-sonnet-5|Claude Sonnet 5|1000000||128000
aihubmix|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
aihubmix|coding-glm-5.1|Coding GLM 5.1|200000||131072
aihubmix|coding-glm-5.1-free|Coding GLM 5.1 (free)|200000||131072
aihubmix|coding-glm-5.2-free|GLM-5.2 (Coding, free)|1000000||131072
aihubmix|coding-glm-5.3-flash-free|GLM-5.3-Flash (Coding, free)|1000000||131072
aihubmix|coding-glm-5.3-free|GLM-5.3 (Coding, free)|1000000||131072
aihubmix|coding-minimax-m2.7|Coding MiniMax M2.7|204800||128100
aihubmix|coding-minimax-m2.7-free|Coding MiniMax M2.7 (Free)|204800||128100
aihubmix|coding-minimax-m2.7-highspeed|Coding MiniMax M2.7 Highspeed|204800||128100
aihubmix|coding-xiaomi-mimo-v2.5|Coding Xiaomi MiMo-V2.5|1048576||131072
aihubmix|coding-xiaomi-mimo-v2.5-pro|Coding Xiaomi MiMo-V2.5-Pro|1048576||131072
aihubmix|deep-deepseek-v4-flash|DeepSeek V4 Flash (DeepSeek)|1000000||384000
aihubmix|deep-deepseek-v4-pro|DeepSeek V4 Pro (DeepSeek)|1000000||384000
aihubmix|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
aihubmix|deepseek-v4-flash-0731-fast|DeepSeek V4 Flash 0731 Fast|1000000||384000
aihubmix|deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1000000||384000
aihubmix|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
aihubmix|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
aihubmix|doubao-seed-2-0-code-preview|Doubao Seed 2.0 Code Preview|256000||128000
aihubmix|doubao-seed-2-0-lite-260428|Doubao Seed 2.0 Lite 260428|256000||128000
aihubmix|doubao-seed-2-0-mini-260428|Doubao Seed 2.0 Mini 260428|256000||128000
aihubmix|doubao-seed-2-0-pro|Doubao Seed 2.0 Pro|256000||128000
aihubmix|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
aihubmix|gemini-2.5-flash-image|Nano Banana|32768||32768
aihubmix|gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
aihubmix|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
aihubmix|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
aihubmix|gemini-3-pro-image|Nano Banana Pro|65536||32768
aihubmix|gemini-3.1-flash-image|Nano Banana 2|131072||32768
aihubmix|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
aihubmix|gemini-3.1-flash-lite-image|Nano Banana 2 Lite|65536||4096
aihubmix|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
aihubmix|gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
aihubmix|gemini-3.5-flash|Gemini 3.5 Flash|1000000||64000
aihubmix|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
aihubmix|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
aihubmix|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
aihubmix|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
aihubmix|gemini-4-argon|Gemini 4 Argon|1048576||65536
aihubmix|gemma-4-26b-a4b-it-free|Gemma 4 26B A4B IT (free)|262144||32768
aihubmix|gemma-4-31b-it-free|Gemma 4 31B IT (free)|262144||32768
aihubmix|glm-4.5v|GLM-4.5V|64000||16384
aihubmix|glm-4.6|GLM-4.6|200000||131072
aihubmix|glm-4.6v|GLM-4.6V|128000||32768
aihubmix|glm-4.7|GLM-4.7|200000||131072
aihubmix|glm-4.7-flash-free|GLM-4.7-Flash (free)|200000||131072
aihubmix|glm-5.2|GLM-5.2|1000000||131072
aihubmix|glm-5.3|GLM-5.3|1000000||131072
aihubmix|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
aihubmix|glm-5v-turbo|GLM 5 Vision Turbo|200000||131072
aihubmix|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
aihubmix|gpt-4o|GPT-4o|128000||16384
aihubmix|gpt-5|GPT-5|400000|272000|128000
aihubmix|gpt-5.1|GPT-5.1|400000|272000|128000
aihubmix|gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
aihubmix|gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
aihubmix|gpt-5.2|GPT-5.2|400000|272000|128000
aihubmix|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
aihubmix|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
aihubmix|gpt-5.4|GPT-5.4|1050000|922000|128000
aihubmix|gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
aihubmix|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
aihubmix|gpt-5.4-mini-fast|GPT-5.4 mini Fast|400000|272000|128000
aihubmix|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
aihubmix|gpt-5.5|GPT-5.5|1050000|922000|128000
aihubmix|gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
aihubmix|gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
aihubmix|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
aihubmix|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
aihubmix|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
aihubmix|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
aihubmix|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
aihubmix|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
aihubmix|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
aihubmix|grok-4-fast-non-reasoning|X-Ai/Grok-4-Fast-Non-Reasoning|2000000||2000000
aihubmix|grok-4.3|Grok 4.3|1000000||30000
aihubmix|grok-4.5|Grok 4.5|500000||500000
aihubmix|grok-4.6|Grok 4.6|500000||500000
aihubmix|grok-4.7|Grok 4.7|500000||500000
aihubmix|grok-build-0.1|Grok Build 0.1|256000||256000
aihubmix|hy3|Hy3|256000|192000|128000
aihubmix|hy3-preview|Hy3 Preview|256000||128000
aihubmix|hy4-preview|Hy4 preview|1024000||64000
aihubmix|kimi-k2.5|Kimi K2.5|262144||32768
aihubmix|kimi-k2.6|Kimi K2.6|262144||32768
aihubmix|kimi-k2.7-code|Kimi K2.7 Code|262144||32768
aihubmix|kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed|262144||32768
aihubmix|kimi-k3|Kimi K3|1048576||1048576
aihubmix|ling-3.0-flash-free|Ling 3.0 Flash (free)|262144||32768
aihubmix|longcat-2.0|LongCat-2.0|1000000||131072
aihubmix|mimo-v2.5|MiMo-V2.5|1048576||131072
aihubmix|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
aihubmix|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
aihubmix|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
aihubmix|mimo-v2.6-pro-ultraspeed|MiMo-V2.6-Pro-UltraSpeed|1048576||131072
aihubmix|minimax-m2.7|MiniMax M2.7|204800||128000
aihubmix|minimax-m3|MiniMax-M3|1000000||512000
aihubmix|muse-spark-1.1|Muse Spark 1.1|1048576||131072
aihubmix|muse-spark-1.2|Muse Spark 1.2|1048576||131072
aihubmix|muse-spark-1.3|Muse Spark 1.3|1048576||131072
aihubmix|nemotron-3-nano-omni-30b-a3b-reasoning-free|Nemotron 3 Nano Omni 30B A3B Reasoning (free)|256000||65536
aihubmix|nemotron-3-super-120b-a12b-free|Nemotron 3 Super 120B A12B (free)|262144||262144
aihubmix|nemotron-3-ultra-550b-a55b-free|Nemotron 3 Ultra 550B A55B (free)|1000000||128000
aihubmix|nemotron-3.5-content-safety-free|Nemotron 3.5 Content Safety (free)|128000||8192
aihubmix|nemotron-3.5-lightning-free|Nemotron 3.5 Lightning 30B A3B (free)|262144||262144
aihubmix|o3||200000||100000
aihubmix|o4-mini||200000||100000
aihubmix|qwen3-coder-next|Qwen3 Coder Next|262144||65536
aihubmix|qwen3-max|Qwen3 Max|262144||65536
aihubmix|qwen3-vl-plus|Qwen3-VL Plus|262144||32768
aihubmix|qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
aihubmix|qwen3.5-27b|Qwen3.5 27B|262144||65536
aihubmix|qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
aihubmix|qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
aihubmix|qwen3.5-flash|Qwen3.5 Flash|1000000||65536
aihubmix|qwen3.5-plus|Qwen3.5 Plus|1000000||65536
aihubmix|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
aihubmix|qwen3.6-flash|Qwen3.6 Flash|991000||65536
aihubmix|qwen3.6-max-preview|Qwen3.6 Max Preview|240000||64000
aihubmix|qwen3.6-plus|Qwen3.6 Plus|991000||65536
aihubmix|qwen3.7-flash|Qwen3.7 Flash|991000||131072
aihubmix|qwen3.7-max|Qwen3.7 Max|991000||131072
aihubmix|qwen3.7-plus|Qwen3.7 Plus|991000||64000
aihubmix|qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262000||131072
aihubmix|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
aihubmix|qwen3.8-flash-free|Qwen3.8 Flash (free)|1000000||131072
aihubmix|qwen3.8-max|Qwen3.8 Max|991000||131072
aihubmix|qwen3.8-max-free|Qwen3.8 Max (free)|1000000||131072
aihubmix|qwen3.8-max-preview|Qwen3.8 Max Preview|1000000||131072
aihubmix|qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
aihubmix|step-3.7-flash|Step 3.7 Flash|256000|256000|256000
aihubmix|step-5-preview|Step 5 Preview|1000000|1000000|64000
aihubmix|xiaomi-mimo-v2.5|Xiaomi MiMo-V2.5|1048576||131072
aihubmix|xiaomi-mimo-v2.5-free|Xiaomi MiMo-V2.5 (free)|1048576||131072
aihubmix|xiaomi-mimo-v2.5-pro|Xiaomi MiMo-V2.5-Pro|1048576||131072
aihubmix|xiaomi-mimo-v2.5-pro-free|Xiaomi MiMo-V2.5-Pro (free)|1048576||131072
aihubmix|zai-glm-5.1|GLM-5.1 (Z.ai)|200000||128000
aimlapi|aion-labs/aion-rp-llama-3.1-8b|Aion-RP 1.0 (8B)|32768||32768
aimlapi|alibaba/qwen-max|Qwen Max|32000||8192
aimlapi|alibaba/qwen-plus|Qwen Plus|131000||16384
aimlapi|alibaba/qwen3-coder-480b-a35b-instruct|Qwen3 Coder|262000||65536
aimlapi|alibaba/qwen3-next-80b-a3b-instruct|Qwen3 Next 80B A3B Instruct|129024||16384
aimlapi|alibaba/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||52429
aimlapi|alibaba/qwen3.8-27b|Qwen3.8 27B|262144||131072
aimlapi|alibaba/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
aimlapi|alibaba/qwen3.8-max|Qwen3.8 Max|1000000||131072
aimlapi|alibaba/qwen3.8-max-prime|Qwen3.8 Max Prime|1000000||131072
aimlapi|amazon/nova-lite-v1|Nova Lite 1.0|300000||5120
aimlapi|amazon/nova-micro-v1|Nova Micro 1.0|128000||5120
aimlapi|amazon/nova-pro-v1|Nova Pro 1.0|300000||5120
aimlapi|anthracite-org/magnum-v4-72b|Magnum v4 72B|32000||16384
aimlapi|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
aimlapi|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
aimlapi|anthropic/claude-haiku-4.5|Claude 4.5 Haiku|200000||64000
aimlapi|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
aimlapi|anthropic/claude-opus-4.5|Claude 4.5 Opus|200000||64000
aimlapi|anthropic/claude-opus-4.7|Claude 4.7 Opus|1000000||128000
aimlapi|anthropic/claude-opus-4.8|Claude 4.8 Opus|1000000||128000
aimlapi|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
aimlapi|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
aimlapi|anthropic/claude-sonnet-4.5|Claude 4.5 Sonnet|200000||64000
aimlapi|anthropic/claude-sonnet-4.6|Claude 4.6 Sonnet|200000||64000
aimlapi|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
aimlapi|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
aimlapi|bytedance-seed/seed-2.0-lite|Seed-2.0-Lite|262144||131072
aimlapi|bytedance-seed/seed-2.0-mini|Seed-2.0-Mini|262144||131072
aimlapi|cognitivecomputations/dolphin-mistral-24b-venice-edition|Venice Uncensored|128000||8192
aimlapi|cohere/command-a|Command A|256000||256000
aimlapi|cohere/command-r-08-2024|Command R (08-2024)|128000||4000
aimlapi|cohere/command-r-plus-08-2024|Command R+ (08-2024)|128000||4000
aimlapi|cohere/command-r7b-12-2024|Command R7B (12-2024)|128000||4000
aimlapi|deepseek/deepseek-chat|DeepSeek V4 Flash|1000000||384000
aimlapi|deepseek/deepseek-chat-v3-0324|DeepSeek V3|128000||124000
aimlapi|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
aimlapi|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1048576||384000
aimlapi|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
aimlapi|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||384000
aimlapi|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
aimlapi|google/gemini-3-8-flash|Gemini 3.8 Flash|1048576||65536
aimlapi|google/gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1000000||65536
aimlapi|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1000000||65536
aimlapi|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048756||65536
aimlapi|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
aimlapi|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
aimlapi|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
aimlapi|google/gemini-flash-latest|Gemini Flash Latest|1048576||65536
aimlapi|google/gemma-2-27b-it|Gemma 2 27B|8192||2048
aimlapi|google/gemma-3-12b-it|Gemma 3 12B|131000||96000
aimlapi|google/gemma-3-27b-it|Gemma 3 27B|128000||117964
aimlapi|google/gemma-3-4b-it|Gemma 3 4B|131000||32768
aimlapi|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||128000
aimlapi|google/gemma-4-31b-it|Gemma 4 31B Instruct|256000||16384
aimlapi|gryphe/mythomax-l2-13b|MythoMax 13B|4096||4096
aimlapi|inference-net/schematron-v2-small|Schematron V2 Small|128000||4096
aimlapi|inference-net/schematron-v2-turbo|Schematron V2 Turbo|128000||8192
aimlapi|mancer/weaver|Weaver (alpha)|8000||2000
aimlapi|meta-llama/Llama-3.3-70B-Instruct-Turbo|Llama 3.3 70B Instruct Turbo|128000||127000
aimlapi|meta/muse-glimmer-30b|Muse Glimmer 30B|131072||131072
aimlapi|meta/muse-spark-1.1|Muse Spark 1.1|1048576||131072
aimlapi|meta/muse-spark-1.2|Muse Spark 1.2|1048576||131072
aimlapi|meta/muse-spark-1.3|Muse Spark 1.3|1048576||131072
aimlapi|mistralai/codestral-2508|Codestral 2508|256000||8192
aimlapi|mistralai/devstral-2512|Devstral 2 2512|262144||262144
aimlapi|mistralai/ministral-14b-2512|Ministral 3 14B 2512|262144||209715
aimlapi|mistralai/ministral-3b-2512|Ministral 3 3B 2512|131072||104857
aimlapi|mistralai/ministral-8b-2512|Ministral 3 8B 2512|262144||209715
aimlapi|mistralai/mistral-large|Large|128000||102400
aimlapi|mistralai/mistral-large-2407|Large 2407|131072||104857
aimlapi|mistralai/mistral-medium-3|Medium 3|131072||104857
aimlapi|mistralai/mistral-medium-3-5|Medium 3.5|262144||209715
aimlapi|mistralai/mistral-medium-3.1|Medium 3.1|131072||104857
aimlapi|mistralai/mistral-nemo|Mistral NeMo|128000||16384
aimlapi|mistralai/mistral-saba|Saba|32768||26214
aimlapi|mistralai/mistral-small-24b-instruct-2501|Small 3|32768||16384
aimlapi|mistralai/mistral-small-2603|Small 4|262144||256000
aimlapi|mistralai/mistral-small-3.1-24b-instruct|Small 3.1 24B|128000||128000
aimlapi|mistralai/mistral-small-3.2-24b-instruct|Small 3.2 24B|128000||16384
aimlapi|mistralai/mixtral-8x22b-instruct|Mixtral 8x22B Instruct|65536||52428
aimlapi|mistralai/voxtral-small-24b-2507|Voxtral Small 24B 2507|32000||32000
aimlapi|moonshot/kimi-k3|Kimi K3|1048576||1048576
aimlapi|moonshotai/kimi-k2|Kimi K2 0711|131072||98304
aimlapi|moonshotai/kimi-k2-0905|Kimi K2 0905|262144||98304
aimlapi|moonshotai/kimi-k2-thinking|Kimi K2 Thinking|262144||98304
aimlapi|morph/morph-v3-fast|V3 Fast|81920||38000
aimlapi|morph/morph-v3-large|V3 Large|262144||131072
aimlapi|openai/gpt-4.1|GPT-4.1|1047576||32768
aimlapi|openai/gpt-4.1-mini|GPT-4.1 Mini|1000000||32768
aimlapi|openai/gpt-4o|GPT-4o|128000||16384
aimlapi|openai/gpt-4o-2024-05-13|GPT-4o (2024-05-13)|128000||16384
aimlapi|openai/gpt-4o-2024-08-06|GPT-4o|128000||16384
aimlapi|openai/gpt-4o-2024-11-20|GPT-4o|128000||16384
aimlapi|openai/gpt-4o-mini|GPT-4o Mini|128000||16384
aimlapi|openai/gpt-5|GPT-5|400000|272000|128000
aimlapi|openai/gpt-5-1|GPT-5.1|400000|272000|128000
aimlapi|openai/gpt-5-2|GPT-5.2|400000|272000|128000
aimlapi|openai/gpt-5-4|GPT-5.4|1050000|922000|128000
aimlapi|openai/gpt-5-5|GPT-5.5|1050000|922000|128000
aimlapi|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
aimlapi|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
aimlapi|openai/gpt-5-pro|GPT-5 Pro|400000|272000|272000
aimlapi|openai/gpt-5.1-codex-max|GPT-5.1-Codex-Max|400000|272000|128000
aimlapi|openai/gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
aimlapi|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
aimlapi|openai/gpt-5.4-image-2|GPT-5.4 Image 2|272000||128000
aimlapi|openai/gpt-5.4-mini|GPT-5.4 Mini|400000|272000|128000
aimlapi|openai/gpt-5.4-nano|GPT-5.4 Nano|400000|272000|128000
aimlapi|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
aimlapi|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
aimlapi|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
aimlapi|openai/gpt-5.6-luna-pro|GPT-5.6 Luna Pro|1050000|922000|128000
aimlapi|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
aimlapi|openai/gpt-5.6-sol-pro|GPT-5.6 Sol Pro|1050000|922000|128000
aimlapi|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
aimlapi|openai/gpt-5.6-terra-pro|GPT-5.6 Terra Pro|1050000|922000|128000
aimlapi|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
aimlapi|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
aimlapi|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
aimlapi|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
aimlapi|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
aimlapi|openai/gpt-oss-120b|GPT OSS 120B|131000||117964
aimlapi|openai/gpt-oss-20b|GPT OSS 20B|131000||117964
aimlapi|openai/gpt-oss-safeguard-20b|gpt-oss-safeguard-20b|131072||65536
aimlapi|openai/o3-pro|o3 Pro|200000||100000
aimlapi|perceptron/perceptron-mk1.5|Mk1.5|36864||8192
aimlapi|perplexity/sonar|Sonar|128000||100000
aimlapi|perplexity/sonar-pro|Sonar Pro|200000||100000
aimlapi|rekaai/reka-edge|Reka Edge|16384||16384
aimlapi|relace/relace-apply-3|Apply 3|256000||128000
aimlapi|relace/relace-search|Search|256000||128000
aimlapi|sakana/fugu-max|Fugu Max|1000000||128000
aimlapi|sakana/fugu-ultra|Fugu Ultra|1000000||128000
aimlapi|sakana/fugu-ultra-v2|Fugu Ultra v2|1000000||128000
aimlapi|sao10k/l3-lunaris-8b|Llama 3 8B Lunaris|8192||7372
aimlapi|sao10k/l3.1-euryale-70b|Llama 3.1 Euryale 70B v2.2|131072||16384
aimlapi|stepfun/step-5-preview|Step 5 Preview|1000000|1000000|64000
aimlapi|tencent/hy-mt2-1.8b|Hy-MT2-1.8B|8192||4096
aimlapi|tencent/hy-mt2-30b-a3b|Hy-MT2-30B-A3B|8192||4096
aimlapi|tencent/hy-mt2-7b|Hy-MT2-7B|8192||4096
aimlapi|tencent/hy3|Hy3|262144||131072
aimlapi|tencent/hy4-preview|Hy4 preview|1048576||64000
aimlapi|thedrummer/cydonia-24b-v4.1|Cydonia 24B V4.1|131072||131072
aimlapi|thedrummer/skyfall-36b-v2|Skyfall 36B V2|32768||32768
aimlapi|thedrummer/unslopnemo-12b|UnslopNemo 12B|32768||32768
aimlapi|thinkingmachines/inkling|Inkling|1048576||1048576
aimlapi|thinkingmachines/inkling-small|Inkling Small|524288||262144
aimlapi|unbiased/pareto|Pareto|262144||131072
aimlapi|undi95/remm-slerp-l2-13b|ReMM SLERP 13B|6144||4096
aimlapi|upstage/solar-pro4|Solar Pro 4|524288||131072
aimlapi|x-ai/grok-4-20-0309-non-reasoning|Grok 4.20 Non-Reasoning|2000000||1999000
aimlapi|x-ai/grok-4-fast-non-reasoning|Grok 4 Fast Non-Reasoning|2000000||1999000
aimlapi|xiaomi/mimo-v2.5|MiMo V2.5|1000000||128000
aimlapi|xiaomi/mimo-v2.5-pro|MiMo V2.5 Pro|1000000||128000
aimlapi|z-ai/glm-4.5v|GLM 4.5V|65536||16384
aimlapi|z-ai/glm-4.6v|GLM 4.6V|131072||32768
aimlapi|z-ai/glm-4.7-flash|GLM 4.7 Flash|202752||16384
aimlapi|z-ai/glm-5-turbo|GLM 5 Turbo|262144||131072
aimlapi|z-ai/glm-5.3-flash|GLM 5.3 Flash|1048576||131072
aimlapi|z-ai/glm-5v-turbo|GLM 5V Turbo|202752||131072
aimlapi|zhipu/glm-5.2|GLM 5.2|1000000||131072
aimlapi|zhipu/glm-5.3|GLM 5.3|1024000||131072
ainetcafe|Kimi-K3|Kimi K3|262144||32768
aipg|gpt-oss-120b|GPT OSS 120B|40000||32768
aipg|qwen38-flash-next-nvfp4|Qwen3.8 Flash Next|40000||32768
aistupidlevel|auto|Auto (account strategy)|262144||64000
aistupidlevel|auto-best|Auto Best|262144||64000
aistupidlevel|auto-coding|Auto Coding|262144||64000
aistupidlevel|auto-fastest-quality|Auto Fastest Quality|262144||64000
aistupidlevel|auto-reasoning|Auto Reasoning|262144||64000
aistupidlevel|auto-tooling|Auto Tool Use|262144||64000
aistupidlevel|auto-value|Auto Value|262144||64000
aistupidlevel|auto-value-coding|Auto Value Coding|262144||64000
aistupidlevel|auto-value-reasoning|Auto Value Reasoning|262144||64000
aistupidlevel|auto-value-tooling|Auto Value Tool Use|262144||64000
aixy|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
aixy|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
aixy|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
aixy|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
aixy|gemini/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
aixy|gemini/gemini-4-argon|Gemini 4 Argon|1048576||32768
aixy|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
aixy|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
aixy|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
aixy|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
aixy|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
aixy|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
aixy|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
aki-io|deepseek-v4.1-flash-1017-tl5|DeepSeek V4.1 Flash 1017|1048576||81920
aki-io|deepseek-v4.1-flash-552b|DeepSeek V4.1 Flash|1048576||81920
aki-io|gemma4-26b|Gemma 4 26B A4B IT|256000||32768
aki-io|glm5.3-754b|GLM-5.3|524288||81920
aki-io|gpt-oss-120b|GPT OSS 120B|128000||128000
aki-io|kolibri-1-tl5|Kolibri 1|262144||81920
aki-io|mistral4-119b|Mistral Small 4|262144||81920
aki-io|qwen3.8-27b|Qwen3.8 27B|262144||32768
alibaba|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
alibaba|glm-5.2|GLM-5.2|1000000||131072
alibaba|kimi-k3|Kimi K3|1048576||1048576
alibaba|qvq-max|QVQ Max|131072||8192
alibaba|qwen-flash|Qwen Flash|1000000||32768
alibaba|qwen-max|Qwen Max|32768||8192
alibaba|qwen-mt-plus|Qwen-MT Plus|16384||8192
alibaba|qwen-mt-turbo|Qwen-MT Turbo|16384||8192
alibaba|qwen-omni-turbo|Qwen-Omni Turbo|32768||2048
alibaba|qwen-omni-turbo-realtime|Qwen-Omni Turbo Realtime|32768||2048
alibaba|qwen-plus|Qwen Plus|1000000||32768
alibaba|qwen-plus-character-ja|Qwen Plus Character (Japanese)|8192||512
alibaba|qwen-turbo|Qwen Turbo|1000000||16384
alibaba|qwen-vl-max|Qwen-VL Max|131072||8192
alibaba|qwen-vl-ocr|Qwen-VL OCR|34096||4096
alibaba|qwen-vl-plus|Qwen-VL Plus|131072||8192
alibaba|qwen2-5-omni-7b|Qwen2.5-Omni 7B|32768||2048
alibaba|qwen3-14b|Qwen3 14B|131072||8192
alibaba|qwen3-235b-a22b|Qwen3 235B-A22B|131072||16384
alibaba|qwen3-32b|Qwen3 32B|131072||16384
alibaba|qwen3-8b|Qwen3 8B|131072||8192
alibaba|qwen3-asr-flash|Qwen3-ASR Flash|53248||4096
alibaba|qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|262144||65536
alibaba|qwen3-coder-480b-a35b-instruct|Qwen3-Coder 480B-A35B Instruct|262144||65536
alibaba|qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
alibaba|qwen3-coder-plus|Qwen3 Coder Plus|1048576||65536
alibaba|qwen3-livetranslate-flash-realtime|Qwen3-LiveTranslate Flash Realtime|53248||4096
alibaba|qwen3-max|Qwen3 Max|262144||65536
alibaba|qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct|131072||32768
alibaba|qwen3-next-80b-a3b-thinking|Qwen3-Next 80B-A3B (Thinking)|131072||32768
alibaba|qwen3-omni-flash|Qwen3-Omni Flash|65536||16384
alibaba|qwen3-omni-flash-realtime|Qwen3-Omni Flash Realtime|65536||16384
alibaba|qwen3-vl-235b-a22b|Qwen3-VL 235B-A22B|131072||32768
alibaba|qwen3-vl-30b-a3b|Qwen3-VL 30B-A3B|131072||32768
alibaba|qwen3-vl-plus|Qwen3-VL Plus|262144||32768
alibaba|qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
alibaba|qwen3.5-27b|Qwen3.5 27B|262144||65536
alibaba|qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
alibaba|qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
alibaba|qwen3.5-flash|Qwen3.5 Flash|1000000||65536
alibaba|qwen3.5-plus|Qwen3.5 Plus|1000000||65536
alibaba|qwen3.6-27b|Qwen3.6 27B|262144||65536
alibaba|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
alibaba|qwen3.6-flash|Qwen3.6 Flash|1000000||65536
alibaba|qwen3.6-max-preview|Qwen3.6 Max Preview|262144||65536
alibaba|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
alibaba|qwen3.7-flash|Qwen3.7 Flash|1000000|991808|131072
alibaba|qwen3.7-max|Qwen3.7 Max|1000000||131072
alibaba|qwen3.7-plus|Qwen3.7 Plus|1000000||131072
alibaba|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
alibaba|qwen3.8-max|Qwen3.8 Max|1000000||131072
alibaba|qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
alibaba|qwq-plus|QwQ Plus|131072||8192
alibaba-cn|MiniMax-M2.5||204800||131072
alibaba-cn|MiniMax/MiniMax-M2.7|MiniMax-M2.7|204800||131072
alibaba-cn|deepseek-r1|DeepSeek R1|131072||16384
alibaba-cn|deepseek-r1-0528|DeepSeek R1 0528|131072||16384
alibaba-cn|deepseek-r1-distill-llama-70b|DeepSeek R1 Distill Llama 70B|32768||16384
alibaba-cn|deepseek-r1-distill-llama-8b|DeepSeek R1 Distill Llama 8B|32768||16384
alibaba-cn|deepseek-r1-distill-qwen-1-5b|DeepSeek R1 Distill Qwen 1.5B|32768||16384
alibaba-cn|deepseek-r1-distill-qwen-14b|DeepSeek R1 Distill Qwen 14B|32768||16384
alibaba-cn|deepseek-r1-distill-qwen-32b|DeepSeek R1 Distill Qwen 32B|32768||16384
alibaba-cn|deepseek-r1-distill-qwen-7b|DeepSeek R1 Distill Qwen 7B|32768||16384
alibaba-cn|deepseek-v3|DeepSeek V3|65536||8192
alibaba-cn|deepseek-v3-1|DeepSeek V3.1|131072||65536
alibaba-cn|deepseek-v3-2-exp|DeepSeek V3.2 Exp|131072||65536
alibaba-cn|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
alibaba-cn|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
alibaba-cn|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
alibaba-cn|glm-5|GLM-5|202752||16384
alibaba-cn|glm-5.1|GLM-5.1|202752||128000
alibaba-cn|glm-5.2|GLM-5.2|1000000||128000
alibaba-cn|glm-5.3|GLM-5.3|1000000||131072
alibaba-cn|kimi-k2-thinking|Moonshot Kimi K2 Thinking|262144||16384
alibaba-cn|kimi-k2.5|Moonshot Kimi K2.5|262144||32768
alibaba-cn|kimi-k2.6|Moonshot Kimi K2.6|262144||16384
alibaba-cn|kimi-k3|Kimi K3|1048576||1048576
alibaba-cn|kimi/kimi-k2.5||262144||262144
alibaba-cn|moonshot-kimi-k2-instruct|Moonshot Kimi K2 Instruct|131072||8192
alibaba-cn|qvq-max|QVQ Max|131072||8192
alibaba-cn|qwen-deep-research|Qwen Deep Research|1000000||32768
alibaba-cn|qwen-doc-turbo|Qwen Doc Turbo|131072||8192
alibaba-cn|qwen-flash|Qwen Flash|1000000||32768
alibaba-cn|qwen-long|Qwen Long|10000000||8192
alibaba-cn|qwen-math-plus|Qwen Math Plus|4096||3072
alibaba-cn|qwen-math-turbo|Qwen Math Turbo|4096||3072
alibaba-cn|qwen-max|Qwen Max|131072||8192
alibaba-cn|qwen-mt-plus|Qwen-MT Plus|16384||8192
alibaba-cn|qwen-mt-turbo|Qwen-MT Turbo|16384||8192
alibaba-cn|qwen-omni-turbo|Qwen-Omni Turbo|32768||2048
alibaba-cn|qwen-omni-turbo-realtime|Qwen-Omni Turbo Realtime|32768||2048
alibaba-cn|qwen-plus|Qwen Plus|1000000||32768
alibaba-cn|qwen-plus-character|Qwen Plus Character|32768||4096
alibaba-cn|qwen-turbo|Qwen Turbo|1000000||16384
alibaba-cn|qwen-vl-max|Qwen-VL Max|131072||8192
alibaba-cn|qwen-vl-ocr|Qwen-VL OCR|34096||4096
alibaba-cn|qwen-vl-plus|Qwen-VL Plus|131072||8192
alibaba-cn|qwen2-5-omni-7b|Qwen2.5-Omni 7B|32768||2048
alibaba-cn|qwen3-14b|Qwen3 14B|131072||8192
alibaba-cn|qwen3-235b-a22b|Qwen3 235B-A22B|131072||16384
alibaba-cn|qwen3-32b|Qwen3 32B|131072||16384
alibaba-cn|qwen3-8b|Qwen3 8B|131072||8192
alibaba-cn|qwen3-asr-flash|Qwen3-ASR Flash|53248||4096
alibaba-cn|qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|262144||65536
alibaba-cn|qwen3-coder-480b-a35b-instruct|Qwen3-Coder 480B-A35B Instruct|262144||65536
alibaba-cn|qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
alibaba-cn|qwen3-coder-plus|Qwen3 Coder Plus|1048576||65536
alibaba-cn|qwen3-max|Qwen3 Max|262144||65536
alibaba-cn|qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct|131072||32768
alibaba-cn|qwen3-next-80b-a3b-thinking|Qwen3-Next 80B-A3B (Thinking)|131072||32768
alibaba-cn|qwen3-omni-flash|Qwen3-Omni Flash|65536||16384
alibaba-cn|qwen3-omni-flash-realtime|Qwen3-Omni Flash Realtime|65536||16384
alibaba-cn|qwen3-vl-235b-a22b|Qwen3-VL 235B-A22B|131072||32768
alibaba-cn|qwen3-vl-30b-a3b|Qwen3-VL 30B-A3B|131072||32768
alibaba-cn|qwen3-vl-plus|Qwen3-VL Plus|262144||32768
alibaba-cn|qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
alibaba-cn|qwen3.5-flash|Qwen3.5 Flash|1000000||65536
alibaba-cn|qwen3.5-plus|Qwen3.5 Plus|1000000||65536
alibaba-cn|qwen3.6-flash|Qwen3.6 Flash|1000000||65536
alibaba-cn|qwen3.6-max-preview|Qwen3.6 Max Preview|245800||65536
alibaba-cn|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
alibaba-cn|qwen3.7-flash|Qwen3.7 Flash|1000000|991808|131072
alibaba-cn|qwen3.7-max|Qwen3.7 Max|1000000||131072
alibaba-cn|qwen3.7-plus|Qwen3.7 Plus|1000000||64000
alibaba-cn|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
alibaba-cn|qwen3.8-max|Qwen3.8 Max|1000000||131072
alibaba-cn|qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
alibaba-cn|qwq-plus|QwQ Plus|131072||8192
alibaba-cn|siliconflow/deepseek-r1-0528||163840||32768
alibaba-cn|siliconflow/deepseek-v3-0324||163840||163840
alibaba-cn|siliconflow/deepseek-v3.1-terminus||163840||65536
alibaba-cn|siliconflow/deepseek-v3.2||163840||65536
alibaba-cn|tongyi-intent-detect-v3|Tongyi Intent Detect V3|8192||1024
alibaba-coding-plan|MiniMax-M2.5||196608|196601|24576
alibaba-coding-plan|glm-4.7|GLM-4.7|202752||16384
alibaba-coding-plan|glm-5|GLM-5|202752||16384
alibaba-coding-plan|kimi-k2.5|Kimi K2.5|262144||32768
alibaba-coding-plan|qwen3-coder-next|Qwen3 Coder Next|262144||65536
alibaba-coding-plan|qwen3-coder-plus|Qwen3 Coder Plus|1000000||65536
alibaba-coding-plan|qwen3-max-2026-01-23|Qwen3 Max|262144||32768
alibaba-coding-plan|qwen3.5-plus|Qwen3.5 Plus|1000000||65536
alibaba-coding-plan|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
alibaba-coding-plan|qwen3.7-plus|Qwen3.7 Plus|1000000||64000
alibaba-coding-plan-cn|MiniMax-M2.5||196608||24576
alibaba-coding-plan-cn|glm-4.7|GLM-4.7|202752||16384
alibaba-coding-plan-cn|glm-5|GLM-5|202752||16384
alibaba-coding-plan-cn|kimi-k2.5|Kimi K2.5|262144||32768
alibaba-coding-plan-cn|qwen3-coder-next|Qwen3 Coder Next|262144||65536
alibaba-coding-plan-cn|qwen3-coder-plus|Qwen3 Coder Plus|1000000||65536
alibaba-coding-plan-cn|qwen3-max-2026-01-23|Qwen3 Max|262144||32768
alibaba-coding-plan-cn|qwen3.5-plus|Qwen3.5 Plus|1000000||65536
alibaba-coding-plan-cn|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
alibaba-coding-plan-cn|qwen3.7-plus|Qwen3.7 Plus|1000000||64000
alibaba-token-plan|MiniMax-M2.5||196608|196601|32768
alibaba-token-plan|deepseek-v3.2|DeepSeek V3.2|131072||65536
alibaba-token-plan|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
alibaba-token-plan|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
alibaba-token-plan|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
alibaba-token-plan|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
alibaba-token-plan|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
alibaba-token-plan|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
alibaba-token-plan|glm-5|GLM-5|202752||16384
alibaba-token-plan|glm-5.1|GLM-5.1|202752||128000
alibaba-token-plan|glm-5.2|GLM-5.2|1000000||131072
alibaba-token-plan|glm-5.3|GLM-5.3|1000000||131072
alibaba-token-plan|kimi-k2.5|Kimi K2.5|262144||98304
alibaba-token-plan|kimi-k2.6|Kimi K2.6|262144||262144
alibaba-token-plan|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
alibaba-token-plan|qwen-image-2.0|Qwen Image 2.0|8192||
alibaba-token-plan|qwen-image-2.0-pro|Qwen Image 2.0 Pro|8192||
alibaba-token-plan|qwen3.6-flash|Qwen3.6 Flash|1000000||65536
alibaba-token-plan|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
alibaba-token-plan|qwen3.7-max|Qwen3.7 Max|1000000||131072
alibaba-token-plan|qwen3.7-plus|Qwen3.7 Plus|1000000||65536
alibaba-token-plan|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
alibaba-token-plan|qwen3.8-max|Qwen3.8 Max|1000000||131072
alibaba-token-plan|qwen3.8-max-preview|Qwen3.8 Max Preview|1000000||131072
alibaba-token-plan|wan2.7-image|Wan2.7 Image|8192||
alibaba-token-plan|wan2.7-image-pro|Wan2.7 Image Pro|8192||
alibaba-token-plan-cn|MiniMax-M2.5||196608|196601|32768
alibaba-token-plan-cn|deepseek-v3.2|DeepSeek V3.2|131072||65536
alibaba-token-plan-cn|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
alibaba-token-plan-cn|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
alibaba-token-plan-cn|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
alibaba-token-plan-cn|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
alibaba-token-plan-cn|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
alibaba-token-plan-cn|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
alibaba-token-plan-cn|glm-5|GLM-5|202752||16384
alibaba-token-plan-cn|glm-5.1|GLM-5.1|202752||128000
alibaba-token-plan-cn|glm-5.2|GLM-5.2|1000000||131072
alibaba-token-plan-cn|glm-5.3|GLM-5.3|1000000||131072
alibaba-token-plan-cn|kimi-k2.5|Kimi K2.5|262144||98304
alibaba-token-plan-cn|kimi-k2.6|Kimi K2.6|262144||262144
alibaba-token-plan-cn|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
alibaba-token-plan-cn|qwen-image-2.0|Qwen Image 2.0|8192||
alibaba-token-plan-cn|qwen-image-2.0-pro|Qwen Image 2.0 Pro|8192||
alibaba-token-plan-cn|qwen3.6-flash|Qwen3.6 Flash|1000000||65536
alibaba-token-plan-cn|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
alibaba-token-plan-cn|qwen3.7-max|Qwen3.7 Max|1000000||131072
alibaba-token-plan-cn|qwen3.7-plus|Qwen3.7 Plus|1000000||65536
alibaba-token-plan-cn|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
alibaba-token-plan-cn|qwen3.8-max|Qwen3.8 Max|1000000||131072
alibaba-token-plan-cn|qwen3.8-max-preview|Qwen3.8 Max Preview|1000000||131072
alibaba-token-plan-cn|wan2.7-image|Wan2.7 Image|8192||
alibaba-token-plan-cn|wan2.7-image-pro|Wan2.7 Image Pro|8192||
amazon-bedrock|amazon.nova-2-lite-v1:0|Nova 2 Lite|1000000||65535
amazon-bedrock|amazon.nova-lite-v1:0|Nova Lite|300000||10000
amazon-bedrock|amazon.nova-micro-v1:0|Nova Micro|128000||10000
amazon-bedrock|amazon.nova-pro-v1:0|Nova Pro|300000||10000
amazon-bedrock|anthropic.claude-fable-5|Claude Fable 5|1000000||128000
amazon-bedrock|anthropic.claude-fable-5-1|Claude Fable 5.1|1000000||128000
amazon-bedrock|anthropic.claude-fable-5-2|Claude Fable 5.2|1000000||128000
amazon-bedrock|anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5|200000||64000
amazon-bedrock|anthropic.claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
amazon-bedrock|anthropic.claude-opus-4-1-20250805-v1:0|Claude Opus 4.1|200000||32000
amazon-bedrock|anthropic.claude-opus-4-5-20251101-v1:0|Claude Opus 4.5|200000||64000
amazon-bedrock|anthropic.claude-opus-4-6-v1|Claude Opus 4.6|1000000||128000
amazon-bedrock|anthropic.claude-opus-4-7|Claude Opus 4.7|1000000||128000
amazon-bedrock|anthropic.claude-opus-4-8|Claude Opus 4.8|1000000||128000
amazon-bedrock|anthropic.claude-opus-5|Claude Opus 5|1000000||128000
amazon-bedrock|anthropic.claude-opus-5-5|Claude Opus 5.5|1000000||128000
amazon-bedrock|anthropic.claude-sonnet-4-5-20250929-v1:0|Claude Sonnet 4.5|200000||64000
amazon-bedrock|anthropic.claude-sonnet-4-6|Claude Sonnet 4.6|1000000||128000
amazon-bedrock|anthropic.claude-sonnet-5|Claude Sonnet 5|1000000||128000
amazon-bedrock|anthropic.claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
amazon-bedrock|apac.amazon.nova-lite-v1:0|Nova Lite (APAC)|300000||10000
amazon-bedrock|apac.amazon.nova-micro-v1:0|Nova Micro (APAC)|128000||10000
amazon-bedrock|apac.amazon.nova-pro-v1:0|Nova Pro (APAC)|300000||10000
amazon-bedrock|apac.anthropic.claude-sonnet-4-20250514-v1:0|Claude Sonnet 4 (APAC)|200000||64000
amazon-bedrock|au.anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5 (AU)|200000||64000
amazon-bedrock|au.anthropic.claude-haiku-5-5|Claude Haiku 5.5 (AU)|1000000||128000
amazon-bedrock|au.anthropic.claude-opus-4-6-v1|AU Anthropic Claude Opus 4.6|1000000||128000
amazon-bedrock|au.anthropic.claude-opus-4-7|Claude Opus 4.7 (AU)|1000000||128000
amazon-bedrock|au.anthropic.claude-opus-4-8|Claude Opus 4.8 (AU)|1000000||128000
amazon-bedrock|au.anthropic.claude-opus-5|Claude Opus 5 (AU)|1000000||128000
amazon-bedrock|au.anthropic.claude-opus-5-5|Claude Opus 5.5 (AU)|1000000||128000
amazon-bedrock|au.anthropic.claude-sonnet-4-5-20250929-v1:0|Claude Sonnet 4.5 (AU)|200000||64000
amazon-bedrock|au.anthropic.claude-sonnet-4-6|AU Anthropic Claude Sonnet 4.6|1000000||128000
amazon-bedrock|au.anthropic.claude-sonnet-5|Claude Sonnet 5 (AU)|1000000||128000
amazon-bedrock|au.anthropic.claude-sonnet-5-5|Claude Sonnet 5.5 (AU)|1000000||128000
amazon-bedrock|ca.amazon.nova-lite-v1:0|Nova Lite (CA)|300000||10000
amazon-bedrock|deepseek.r1-v1:0|DeepSeek-R1|128000||32768
amazon-bedrock|deepseek.v3-v1:0|DeepSeek-V3.1|163840||81920
amazon-bedrock|deepseek.v3.2|DeepSeek V3.2|163840||81920
amazon-bedrock|eu.amazon.nova-2-lite-v1:0|Nova 2 Lite (EU)|1000000||65535
amazon-bedrock|eu.amazon.nova-lite-v1:0|Nova Lite (EU)|300000||10000
amazon-bedrock|eu.amazon.nova-micro-v1:0|Nova Micro (EU)|128000||10000
amazon-bedrock|eu.amazon.nova-pro-v1:0|Nova Pro (EU)|300000||10000
amazon-bedrock|eu.anthropic.claude-fable-5|Claude Fable 5 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5 (EU)|200000||64000
amazon-bedrock|eu.anthropic.claude-haiku-5-5|Claude Haiku 5.5 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-opus-4-5-20251101-v1:0|Claude Opus 4.5 (EU)|200000||64000
amazon-bedrock|eu.anthropic.claude-opus-4-6-v1|Claude Opus 4.6 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-opus-4-7|Claude Opus 4.7 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-opus-4-8|Claude Opus 4.8 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-opus-5|Claude Opus 5 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-opus-5-5|Claude Opus 5.5 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-sonnet-4-20250514-v1:0|Claude Sonnet 4 (EU)|200000||64000
amazon-bedrock|eu.anthropic.claude-sonnet-4-5-20250929-v1:0|Claude Sonnet 4.5 (EU)|200000||64000
amazon-bedrock|eu.anthropic.claude-sonnet-4-6|Claude Sonnet 4.6 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-sonnet-5|Claude Sonnet 5 (EU)|1000000||128000
amazon-bedrock|eu.anthropic.claude-sonnet-5-5|Claude Sonnet 5.5 (EU)|1000000||128000
amazon-bedrock|eu.mistral.pixtral-large-2502-v1:0|Pixtral Large (25.02) (EU)|128000||8192
amazon-bedrock|global.amazon.nova-2-lite-v1:0|Nova 2 Lite (Global)|1000000||65535
amazon-bedrock|global.anthropic.claude-fable-5|Claude Fable 5 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-fable-5-1|Claude Fable 5.1 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-fable-5-2|Claude Fable 5.2 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5 (Global)|200000||64000
amazon-bedrock|global.anthropic.claude-haiku-5-5|Claude Haiku 5.5 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-opus-4-5-20251101-v1:0|Claude Opus 4.5 (Global)|200000||64000
amazon-bedrock|global.anthropic.claude-opus-4-6-v1|Claude Opus 4.6 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-opus-4-7|Claude Opus 4.7 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-opus-4-8|Claude Opus 4.8 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-opus-5|Claude Opus 5 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-opus-5-5|Claude Opus 5.5 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-sonnet-4-20250514-v1:0|Claude Sonnet 4 (Global)|200000||64000
amazon-bedrock|global.anthropic.claude-sonnet-4-5-20250929-v1:0|Claude Sonnet 4.5 (Global)|200000||64000
amazon-bedrock|global.anthropic.claude-sonnet-4-6|Claude Sonnet 4.6 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-sonnet-5|Claude Sonnet 5 (Global)|1000000||128000
amazon-bedrock|global.anthropic.claude-sonnet-5-5|Claude Sonnet 5.5 (Global)|1000000||128000
amazon-bedrock|global.moonshotai.kimi-k3|Kimi K3 (Global)|1048576||128000
amazon-bedrock|global.moonshotai.kimi-k3.1|Kimi K3.1 Pro Highspeed (Global)|1048576||1048576
amazon-bedrock|global.openai.gpt-5.6-luna|GPT-5.6 Luna (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-5.6-sol|GPT-5.6 Sol (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-5.6-terra|GPT-5.6 Terra (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6-astra|GPT-6 Astra (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6-astra-ultrafast|GPT-6 Astra (Global) Ultrafast|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6-luna|GPT-6 Luna (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6-sol|GPT-6 Sol (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6.1-sol|GPT-6.1 Sol (Global)|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6.1-sol-ultrafast|GPT-6.1 Sol (Global) Ultrafast|1050000|922000|128000
amazon-bedrock|global.openai.gpt-6.1-terra|GPT-6.1 Terra (Global)|1050000|922000|128000
amazon-bedrock|global.xai.grok-4.6|Grok 4.6 (Global)|500000||500000
amazon-bedrock|global.xai.grok-4.7|Grok 4.7 (Global)|500000||500000
amazon-bedrock|global.zai.glm-5.3|GLM-5.3 (Global)|1000000||128000
amazon-bedrock|google.gemma-3-12b-it|Gemma 3 12B IT|131072||8192
amazon-bedrock|google.gemma-3-27b-it|Gemma 3 27B IT|131072||8192
amazon-bedrock|google.gemma-3-4b-it|Gemma 3 4B IT|131072||4096
amazon-bedrock|google.gemma-4-26b-a4b|Gemma 4 26B A4B IT|262144||32768
amazon-bedrock|google.gemma-4-31b|Gemma 4 31B IT|262144||32768
amazon-bedrock|google.gemma-4-e2b|Gemma 4 E2B IT|131072||8192
amazon-bedrock|in.anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5 (India)|200000||64000
amazon-bedrock|in.anthropic.claude-opus-5|Claude Opus 5 (India)|1000000||128000
amazon-bedrock|in.anthropic.claude-sonnet-5|Claude Sonnet 5 (India)|1000000||128000
amazon-bedrock|in.openai.gpt-5.6-luna|GPT-5.6 Luna (India)|1050000|922000|128000
amazon-bedrock|in.openai.gpt-5.6-terra|GPT-5.6 Terra (India)|1050000|922000|128000
amazon-bedrock|jp.amazon.nova-2-lite-v1:0|Nova 2 Lite (JP)|1000000||65535
amazon-bedrock|jp.anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5 (JP)|200000||64000
amazon-bedrock|jp.anthropic.claude-haiku-5-5|Claude Haiku 5.5 (JP)|1000000||128000
amazon-bedrock|jp.anthropic.claude-opus-4-7|Claude Opus 4.7 (JP)|1000000||128000
amazon-bedrock|jp.anthropic.claude-opus-4-8|Claude Opus 4.8 (JP)|1000000||128000
amazon-bedrock|jp.anthropic.claude-opus-5|Claude Opus 5 (JP)|1000000||128000
amazon-bedrock|jp.anthropic.claude-opus-5-5|Claude Opus 5.5 (JP)|1000000||128000
amazon-bedrock|jp.anthropic.claude-sonnet-4-5-20250929-v1:0|Claude Sonnet 4.5 (JP)|200000||64000
amazon-bedrock|jp.anthropic.claude-sonnet-4-6|Claude Sonnet 4.6 (JP)|1000000||128000
amazon-bedrock|jp.anthropic.claude-sonnet-5|Claude Sonnet 5 (JP)|1000000||128000
amazon-bedrock|meta.llama3-1-70b-instruct-v1:0|Llama 3.1 70B Instruct|128000||4096
amazon-bedrock|meta.llama3-1-8b-instruct-v1:0|Llama 3.1 8B Instruct|128000||4096
amazon-bedrock|meta.llama3-3-70b-instruct-v1:0|Llama 3.3 70B Instruct|128000||4096
amazon-bedrock|meta.llama4-maverick-17b-instruct-v1:0|Llama 4 Maverick 17B Instruct|1000000||8192
amazon-bedrock|meta.llama4-scout-17b-instruct-v1:0|Llama 4 Scout 17B Instruct|10000000||8192
amazon-bedrock|minimax.minimax-m2|MiniMax-M2|204608||128000
amazon-bedrock|minimax.minimax-m2.1|MiniMax-M2.1|196608||131072
amazon-bedrock|minimax.minimax-m2.5|MiniMax-M2.5|196608||98304
amazon-bedrock|mistral.devstral-2-123b|Devstral 2 123B|262144||8192
amazon-bedrock|mistral.magistral-small-2509|Magistral Small 1.2|128000||40000
amazon-bedrock|mistral.ministral-3-14b-instruct|Ministral 14B 3.0|128000||4096
amazon-bedrock|mistral.ministral-3-3b-instruct|Ministral 3 3B|256000||8192
amazon-bedrock|mistral.ministral-3-8b-instruct|Ministral 3 8B|128000||4096
amazon-bedrock|mistral.mistral-large-3-675b-instruct|Mistral Large 3|262144||8192
amazon-bedrock|mistral.pixtral-large-2502-v1:0|Pixtral Large (25.02)|128000||8192
amazon-bedrock|mistral.voxtral-mini-3b-2507|Voxtral Mini 3B 2507|32768||4096
amazon-bedrock|mistral.voxtral-small-24b-2507|Voxtral Small 24B 2507|32768||8192
amazon-bedrock|moonshot.kimi-k2-thinking|Kimi K2 Thinking|262144||16000
amazon-bedrock|moonshotai.kimi-k2.5|Kimi K2.5|262144||16384
amazon-bedrock|nvidia.nemotron-nano-12b-v2|NVIDIA Nemotron Nano 12B v2 VL BF16|131072||8192
amazon-bedrock|nvidia.nemotron-nano-3-30b|NVIDIA Nemotron Nano 3 30B|262144||8192
amazon-bedrock|nvidia.nemotron-nano-9b-v2|NVIDIA Nemotron Nano 9B v2|131072||8192
amazon-bedrock|nvidia.nemotron-super-3-120b|NVIDIA Nemotron 3 Super 120B A12B|262144||131072
amazon-bedrock|openai.gpt-5.4|GPT-5.4|1000000||128000
amazon-bedrock|openai.gpt-5.5|GPT-5.5|1000000||128000
amazon-bedrock|openai.gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
amazon-bedrock|openai.gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
amazon-bedrock|openai.gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
amazon-bedrock|openai.gpt-6-astra|GPT-6 Astra|1050000|922000|128000
amazon-bedrock|openai.gpt-6-astra-ultrafast|GPT-6 Astra Ultrafast|1050000|922000|128000
amazon-bedrock|openai.gpt-6-luna|GPT-6 Luna|1050000|922000|128000
amazon-bedrock|openai.gpt-6-sol|GPT-6 Sol|1050000|922000|128000
amazon-bedrock|openai.gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
amazon-bedrock|openai.gpt-6.1-sol-ultrafast|GPT-6.1 Sol Ultrafast|1050000|922000|128000
amazon-bedrock|openai.gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
amazon-bedrock|openai.gpt-oss-120b|gpt-oss-120b|131072||131072
amazon-bedrock|openai.gpt-oss-120b-1:0|gpt-oss-120b|131072||128000
amazon-bedrock|openai.gpt-oss-20b|gpt-oss-20b|131072||131072
amazon-bedrock|openai.gpt-oss-20b-1:0|gpt-oss-20b|131072||128000
amazon-bedrock|openai.gpt-oss-safeguard-120b|GPT OSS Safeguard 120B|128000||16384
amazon-bedrock|openai.gpt-oss-safeguard-20b|GPT OSS Safeguard 20B|128000||16384
amazon-bedrock|qwen.qwen3-235b-a22b-2507-v1:0|Qwen3 235B-A22B Instruct 2507|262144||131072
amazon-bedrock|qwen.qwen3-32b-v1:0|Qwen3 32B|32768||16384
amazon-bedrock|qwen.qwen3-coder-30b-a3b-v1:0|Qwen3-Coder 30B-A3B Instruct|262144||131072
amazon-bedrock|qwen.qwen3-coder-480b-a35b-v1:0|Qwen3-Coder 480B-A35B Instruct|131072||65536
amazon-bedrock|qwen.qwen3-coder-next|Qwen3 Coder Next|262144||65536
amazon-bedrock|qwen.qwen3-next-80b-a3b|Qwen3-Next 80B-A3B Instruct|262144||262000
amazon-bedrock|qwen.qwen3-vl-235b-a22b|Qwen3 VL 235B A22B Instruct|262144||262000
amazon-bedrock|us-gov.openai.gpt-oss-120b-1:0|gpt-oss-120b (GovCloud)|128000||16384
amazon-bedrock|us-gov.openai.gpt-oss-20b-1:0|gpt-oss-20b (GovCloud)|128000||16384
amazon-bedrock|us.amazon.nova-2-lite-v1:0|Nova 2 Lite (US)|1000000||65535
amazon-bedrock|us.amazon.nova-lite-v1:0|Nova Lite (US)|300000||10000
amazon-bedrock|us.amazon.nova-micro-v1:0|Nova Micro (US)|128000||10000
amazon-bedrock|us.amazon.nova-premier-v1:0|Nova Premier (US)|1000000||10000
amazon-bedrock|us.amazon.nova-pro-v1:0|Nova Pro (US)|300000||10000
amazon-bedrock|us.anthropic.claude-fable-5|Claude Fable 5 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-fable-5-1|Claude Fable 5.1 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-fable-5-2|Claude Fable 5.2 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-haiku-4-5-20251001-v1:0|Claude Haiku 4.5 (US)|200000||64000
amazon-bedrock|us.anthropic.claude-haiku-5-5|Claude Haiku 5.5 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-opus-4-1-20250805-v1:0|Claude Opus 4.1 (US)|200000||32000
amazon-bedrock|us.anthropic.claude-opus-4-5-20251101-v1:0|Claude Opus 4.5 (US)|200000||64000
amazon-bedrock|us.anthropic.claude-opus-4-6-v1|Claude Opus 4.6 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-opus-4-7|Claude Opus 4.7 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-opus-4-8|Claude Opus 4.8 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-opus-5|Claude Opus 5 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-opus-5-5|Claude Opus 5.5 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-sonnet-4-20250514-v1:0|Claude Sonnet 4 (US)|200000||64000
amazon-bedrock|us.anthropic.claude-sonnet-4-5-20250929-v1:0|Claude Sonnet 4.5 (US)|200000||64000
amazon-bedrock|us.anthropic.claude-sonnet-4-6|Claude Sonnet 4.6 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-sonnet-5|Claude Sonnet 5 (US)|1000000||128000
amazon-bedrock|us.anthropic.claude-sonnet-5-5|Claude Sonnet 5.5 (US)|1000000||128000
amazon-bedrock|us.deepseek.r1-v1:0|DeepSeek-R1 (US)|128000||32768
amazon-bedrock|us.meta.llama3-1-70b-instruct-v1:0|Llama 3.1 70B Instruct (US)|128000||4096
amazon-bedrock|us.meta.llama3-1-8b-instruct-v1:0|Llama 3.1 8B Instruct (US)|128000||4096
amazon-bedrock|us.meta.llama3-3-70b-instruct-v1:0|Llama 3.3 70B Instruct (US)|128000||4096
amazon-bedrock|us.meta.llama4-maverick-17b-instruct-v1:0|Llama 4 Maverick 17B Instruct (US)|1000000||8192
amazon-bedrock|us.meta.llama4-scout-17b-instruct-v1:0|Llama 4 Scout 17B Instruct (US)|10000000||8192
amazon-bedrock|us.mistral.pixtral-large-2502-v1:0|Pixtral Large (25.02) (US)|128000||8192
amazon-bedrock|us.moonshotai.kimi-k3|Kimi K3 (US)|1048576||128000
amazon-bedrock|us.moonshotai.kimi-k3.1|Kimi K3.1 Pro Highspeed (US)|1048576||1048576
amazon-bedrock|us.openai.gpt-5.6-luna|GPT-5.6 Luna (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-5.6-sol|GPT-5.6 Sol (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-5.6-terra|GPT-5.6 Terra (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6-astra|GPT-6 Astra (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6-astra-ultrafast|GPT-6 Astra (US) Ultrafast|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6-luna|GPT-6 Luna (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6-sol|GPT-6 Sol (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6.1-sol|GPT-6.1 Sol (US)|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6.1-sol-ultrafast|GPT-6.1 Sol (US) Ultrafast|1050000|922000|128000
amazon-bedrock|us.openai.gpt-6.1-terra|GPT-6.1 Terra (US)|1050000|922000|128000
amazon-bedrock|us.writer.palmyra-x4-v1:0|Palmyra X4 (US)|122880||8192
amazon-bedrock|us.writer.palmyra-x5-v1:0|Palmyra X5 (US)|1040000|1040000|8192
amazon-bedrock|us.xai.grok-4.6|Grok 4.6 (US)|500000||500000
amazon-bedrock|us.xai.grok-4.7|Grok 4.7 (US)|500000||500000
amazon-bedrock|us.zai.glm-5.3|GLM-5.3 (US)|1000000||128000
amazon-bedrock|writer.palmyra-x4-v1:0|Palmyra X4|122880||8192
amazon-bedrock|writer.palmyra-x5-v1:0|Palmyra X5|1040000|1040000|8192
amazon-bedrock|xai.grok-4.3|Grok 4.3|1000000||131072
amazon-bedrock|xai.grok-4.6|Grok 4.6|500000||500000
amazon-bedrock|zai.glm-4.7|GLM-4.7|202752||131072
amazon-bedrock|zai.glm-4.7-flash|GLM-4.7-Flash|202752||131072
amazon-bedrock|zai.glm-5|GLM-5|202752||131072
ambient|ambient/large|Ambient Large|202752||202752
ambient|ambient/small|Ambient Small|101072||101072
ambient|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
ambient|minimax/minimax-m3|MiniMax-M3|131072||131072
ambient|qwen/qwen3-30b-a3b-instruct-2507|Qwen3 30B-A3B Instruct 2507|131072||32768
ambient|qwen/qwen3.6-27b|Qwen3.6 27B|32768||8192
ambient|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||262144
ambient|qwen/qwen3.8-27b|Qwen3.8 27B|32768||8192
ambient|unsloth/qwen3.8-27b-gguf|qwen3.8-27b-4q|101072||101072
ambient|z-ai/glm-5.2|GLM-5.2|202752||202752
ambient|zai-org/GLM-5.2-FP8|GLM-5.2|202752||202752
amd|DeepSeek-V4-Flash|DeepSeek V4 Flash 0731|1048576||384000
amd|DeepSeek-V4-Flash-Vision-Exp|DeepSeek V4 Flash Vision Exp|1000000||384000
amd|DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
amd|GLM-5.3-Flash||262144||131072
amd|Gemma-4-31B-IT|Gemma 4 31B IT|262144||32768
amd|MiMo-V2.6-Flash||1048576||131072
amd|MiniCPM-V-4.7-1B|MiniCPM-V 4.7 1B|262144||262144
amd|MiniCPM-V-4.7-35B-A3B|MiniCPM-V 4.7 35B-A3B|262144||262144
amd|MiniCPM5-2B||131072||131072
amd|Qwen3.8-27B|Qwen3.8 27B|262144||32768
amd|Qwen3.8-Flash-Next|Qwen3.8 Flash Next|262144||131072
anonrouter|deepseek/deepseek-v3|DeepSeek-V3|163840||16384
anonrouter|google/gemma-3-12b-it|Gemma 3 12B IT|131072||16384
anonrouter|google/gemma-3-27b-it|Gemma 3 27B IT|131072||16384
anthropic|claude-fable-5|Claude Fable 5|1000000||128000
anthropic|claude-fable-5-1|Claude Fable 5.1|1000000||128000
anthropic|claude-fable-5-2|Claude Fable 5.2|1000000||128000
anthropic|claude-fable-5-2-fast|Claude Fable 5.2 Fast|1000000||128000
anthropic|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
anthropic|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
anthropic|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
anthropic|claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
anthropic|claude-opus-4-5-20251101|Claude Opus 4.5|200000||64000
anthropic|claude-opus-4-6|Claude Opus 4.6|1000000||128000
anthropic|claude-opus-4-7|Claude Opus 4.7|1000000||128000
anthropic|claude-opus-4-8|Claude Opus 4.8|1000000||128000
anthropic|claude-opus-4-8-fast|Claude Opus 4.8 Fast|1000000||128000
anthropic|claude-opus-5|Claude Opus 5|1000000||128000
anthropic|claude-opus-5-5|Claude Opus 5.5|1000000||128000
anthropic|claude-opus-5-5-fast|Claude Opus 5.5 Fast|1000000||128000
anthropic|claude-opus-5-fast|Claude Opus 5 Fast|1000000||128000
anthropic|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
anthropic|claude-sonnet-4-5-20250929|Claude Sonnet 4.5|200000||64000
anthropic|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||128000
anthropic|claude-sonnet-5|Claude Sonnet 5|1000000||128000
anthropic|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
anyapi|anthropic/claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
anyapi|anthropic/claude-opus-4-6|Claude Opus 4.6|1000000||128000
anyapi|anthropic/claude-opus-4-6-fast|Claude Opus 4.6 Fast|1000000||128000
anyapi|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
anyapi|anthropic/claude-opus-4-7-fast|Claude Opus 4.7 Fast|1000000||128000
anyapi|anthropic/claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
anyapi|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
anyapi|cohere/command-r-plus-08-2024|Command R+|128000||4000
anyapi|deepseek/deepseek-chat|DeepSeek Chat|1000000||384000
anyapi|deepseek/deepseek-r1|DeepSeek Reasoner|1000000||384000
anyapi|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
anyapi|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
anyapi|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
anyapi|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
anyapi|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
anyapi|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
anyapi|google/gemini-3-pro-preview|Gemini 3 Pro Preview|1048576||65536
anyapi|mistralai/devstral-2512|Devstral 2|262144||262144
anyapi|mistralai/mistral-large-2512|Mistral Large 3|262144||262144
anyapi|openai/gpt-4.1|GPT-4.1|1047576||32768
anyapi|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
anyapi|openai/gpt-5|GPT-5|400000|272000|128000
anyapi|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
anyapi|openai/gpt-5.1|GPT-5.1|400000|272000|128000
anyapi|openai/gpt-5.2|GPT-5.2|400000|272000|128000
anyapi|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
anyapi|openai/gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
anyapi|openai/o3|o3|200000||100000
anyapi|openai/o3-mini|o3-mini|200000||100000
anyapi|openai/o4-mini|o4-mini|200000||100000
anyapi|perplexity/sonar-pro|Sonar Pro|200000||8192
anyapi|perplexity/sonar-reasoning-pro|Sonar Reasoning Pro|128000||4096
anyapi|xai/grok-4.3|Grok 4.3|1000000||30000
apiko|claude-opus-5-5|Claude Opus 5.5|1000000||32000
apiko|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||32000
apiko|deepseek-v4-pro|DeepSeek V4 Pro|1000000||32000
arcee|deepseek/deepseek-v4-flash-latest|DeepSeek V4 Flash Latest|1048576||384000
arcee|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|512000||384000
arcee|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||384000
arcee|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
arcee|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
arcee|moonshotai/kimi-k3|Kimi K3|1048576||1048576
arcee|thinkingmachines/inkling-small|Inkling Small|262144||262144
arcee|trinity-large-thinking|Trinity Large Thinking|262144||80000
arcee|zai-org/glm-5.2|GLM-5.2|262144||131072
arcee|zai-org/glm-5.3|GLM-5.3|1000000||131072
arcee|zai-org/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
atomic-chat|Meta-Llama-3_1-8B-Instruct-GGUF|Meta Llama 3.1 8B Instruct (GGUF)|131072||4096
atomic-chat|Qwen3_5-9B-MLX-4bit|Qwen 3.5 9B (MLX 4-bit)|32768||8192
atomic-chat|Qwen3_5-9B-Q4_K_M|Qwen 3.5 9B (Q4_K_M)|32768||8192
atomic-chat|gemma-4-E4B-it-IQ4_XS|Gemma 4 E4B Instruct (IQ4_XS)|32768||8192
atomic-chat|gemma-4-E4B-it-MLX-4bit|Gemma 4 E4B Instruct (MLX 4-bit)|32768||8192
augure|open-glm-5-3|GLM-5.3|262144||49152
augure|open-qwen-3.8-flash-next|Qwen3.8 Flash Next|262144||32768
augure|ossington-4-1|Ossington 4.1|262144||32768
augure|ossington-5|Ossington 5|262144||32768
augure|rosedale-1|Rosedale One|1048576||32768
augure|tofino-3|Tofino 3|262144||16384
auriko|claude-opus-4-6|Claude Opus 4.6|1000000||128000
auriko|claude-opus-4-7|Claude Opus 4.7|1000000||128000
auriko|claude-opus-4-7-fast|Claude Opus 4.7 Fast|1000000||128000
auriko|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
auriko|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
auriko|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
auriko|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
auriko|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
auriko|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
auriko|glm-5.1|GLM-5.1|200000||131072
auriko|grok-4.3|Grok 4.3|1000000||30000
auriko|kimi-k2.5|Kimi K2.5|262144||262144
auriko|kimi-k2.6|Kimi K2.6|262144||262144
auriko|minimax-m2-7|MiniMax-M2.7|204800||131072
auriko|minimax-m2-7-highspeed|MiniMax-M2.7-highspeed|204800||131072
auriko|qwen-3.6-plus|Qwen3.6 Plus|1000000||65536
autarcho|llama-32-3b-uncensored|Llama 3.2 3B Uncensored|131072||131072
azure|claude-fable-5|Claude Fable 5|1000000||128000
azure|claude-fable-5-1|Claude Fable 5.1|1000000||128000
azure|claude-fable-5-2|Claude Fable 5.2|1000000||128000
azure|claude-haiku-4-5|Claude Haiku 4.5|200000||64000
azure|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
azure|claude-mythos-5|Claude Mythos 5|1000000||128000
azure|claude-opus-4-5|Claude Opus 4.5|200000||64000
azure|claude-opus-4-6|Claude Opus 4.6|1000000||128000
azure|claude-opus-4-7|Claude Opus 4.7|1000000||128000
azure|claude-opus-4-8|Claude Opus 4.8|1000000||128000
azure|claude-opus-5|Claude Opus 5|1000000||128000
azure|claude-opus-5-5|Claude Opus 5.5|1000000||128000
azure|claude-sonnet-4-5|Claude Sonnet 4.5|200000||64000
azure|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
azure|claude-sonnet-5|Claude Sonnet 5|1000000||128000
azure|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
azure|codestral-2501|Codestral 25.01|256000||256000
azure|codex-mini|Codex Mini|200000||100000
azure|cohere-command-a|Command A|131072||8192
azure|cohere-embed-v-4-0|Embed v4|128000||1536
azure|cohere-embed-v3-english|Embed v3 English|512||1024
azure|cohere-embed-v3-multilingual|Embed v3 Multilingual|512||1024
azure|deepseek-v3.2|DeepSeek-V3.2|128000||128000
azure|deepseek-v3.2-speciale|DeepSeek-V3.2-Speciale|128000||128000
azure|deepseek-v4-flash|DeepSeek-V4-Flash|1000000||384000
azure|deepseek-v4-pro|DeepSeek-V4-Pro|1000000||384000
azure|deepseek-v4.1-flash|DeepSeek-V4.1-Flash|1000000||128000
azure|gpt-3.5-turbo-0125|GPT-3.5 Turbo 0125|16384||4096
azure|gpt-3.5-turbo-1106|GPT-3.5 Turbo 1106|16384||4096
azure|gpt-3.5-turbo-instruct|GPT-3.5 Turbo Instruct|4096||4096
azure|gpt-4-turbo|GPT-4 Turbo|128000||4096
azure|gpt-4-turbo-vision|GPT-4 Turbo Vision|128000||4096
azure|gpt-4.1|GPT-4.1|1047576||32768
azure|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
azure|gpt-4.1-nano|GPT-4.1 nano|1047576||32768
azure|gpt-4o|GPT-4o|128000||16384
azure|gpt-4o-mini|GPT-4o mini|128000||16384
azure|gpt-5|GPT-5|400000|272000|128000
azure|gpt-5-codex|GPT-5-Codex|400000|272000|128000
azure|gpt-5-mini|GPT-5 Mini|400000|272000|128000
azure|gpt-5-nano|GPT-5 Nano|400000|272000|128000
azure|gpt-5-pro|GPT-5 Pro|400000|272000|128000
azure|gpt-5.1|GPT-5.1|400000|272000|128000
azure|gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
azure|gpt-5.1-codex-max|GPT-5.1 Codex Max|400000|272000|128000
azure|gpt-5.1-codex-mini|GPT-5.1 Codex Mini|400000|272000|128000
azure|gpt-5.1-fast|GPT-5.1 Fast|400000|272000|128000
azure|gpt-5.2|GPT-5.2|400000|272000|128000
azure|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
azure|gpt-5.2-fast|GPT-5.2 Fast|400000|272000|128000
azure|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
azure|gpt-5.4|GPT-5.4|1050000|922000|128000
azure|gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
azure|gpt-5.4-mini|GPT-5.4 Mini|400000|272000|128000
azure|gpt-5.4-mini-fast|GPT-5.4 Mini Fast|400000|272000|128000
azure|gpt-5.4-nano|GPT-5.4 Nano|400000|272000|128000
azure|gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
azure|gpt-5.5|GPT-5.5|1050000|922000|128000
azure|gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
azure|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
azure|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
azure|gpt-5.6-sol-fast|GPT-5.6 Sol Fast|1050000|922000|128000
azure|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
azure|gpt-5.6-terra-fast|GPT-5.6 Terra Fast|1050000|922000|128000
azure|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
azure|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
azure|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
azure|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
azure|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
azure|gpt-chat-latest|GPT Chat Latest|400000|272000|128000
azure|grok-4-1-fast-non-reasoning|Grok 4.1 Fast (Non-Reasoning)|128000|128000|8192
azure|grok-4-1-fast-reasoning|Grok 4.1 Fast (Reasoning)|128000|128000|8192
azure|grok-4-20-non-reasoning|Grok 4.20 (Non-Reasoning)|262000||8192
azure|grok-4-20-reasoning|Grok 4.20 (Reasoning)|262000||8192
azure|grok-4.6|Grok 4.6|200000||128000
azure|grok-4.7|Grok 4.7|500000||500000
azure|kimi-k2.5|Kimi K2.5|262144||262144
azure|kimi-k2.6|Kimi K2.6|262144||262144
azure|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
azure|llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|128000||32768
azure|llama-4-maverick-17b-128e-instruct-fp8|Llama 4 Maverick 17B 128E Instruct FP8|1000000||16384
azure|llama-4-scout-17b-16e-instruct|Llama 4 Scout 17B 16E Instruct|128000||8192
azure|ministral-3b|Ministral 3B|128000||8192
azure|mistral-medium-2505|Mistral Medium 3|128000||128000
azure|mistral-small-2503|Mistral Small 3.1|128000||32768
azure|model-router|Model Router|200000||16384
azure|o1||200000||100000
azure|o3||200000||100000
azure|o3-mini||200000||100000
azure|o4-mini||200000||100000
azure|phi-4|Phi-4|128000||4096
azure|phi-4-mini|Phi-4-mini|128000||4096
azure|phi-4-mini-reasoning|Phi-4-mini-reasoning|128000||4096
azure|phi-4-multimodal|Phi-4-multimodal|128000||4096
azure|phi-4-reasoning|Phi-4-reasoning|32000||4096
azure|phi-4-reasoning-plus|Phi-4-reasoning-plus|32000||4096
azure|text-embedding-3-large||8192||3072
azure|text-embedding-3-small||8192||1536
azure|text-embedding-ada-002||8192||1536
azure-cognitive-services|claude-fable-5|Claude Fable 5|1000000||128000
azure-cognitive-services|claude-fable-5-1|Claude Fable 5.1|1000000||128000
azure-cognitive-services|claude-fable-5-2|Claude Fable 5.2|1000000||128000
azure-cognitive-services|claude-haiku-4-5|Claude Haiku 4.5|200000||64000
azure-cognitive-services|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
azure-cognitive-services|claude-mythos-5|Claude Mythos 5|1000000||128000
azure-cognitive-services|claude-opus-4-5|Claude Opus 4.5|200000||64000
azure-cognitive-services|claude-opus-4-6|Claude Opus 4.6|1000000||128000
azure-cognitive-services|claude-opus-4-7|Claude Opus 4.7|1000000||128000
azure-cognitive-services|claude-opus-4-8|Claude Opus 4.8|1000000||128000
azure-cognitive-services|claude-opus-5|Claude Opus 5|1000000||128000
azure-cognitive-services|claude-opus-5-5|Claude Opus 5.5|1000000||128000
azure-cognitive-services|claude-sonnet-4-5|Claude Sonnet 4.5|200000||64000
azure-cognitive-services|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
azure-cognitive-services|claude-sonnet-5|Claude Sonnet 5|1000000||128000
azure-cognitive-services|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
azure-cognitive-services|codestral-2501|Codestral 25.01|256000||256000
azure-cognitive-services|codex-mini|Codex Mini|200000||100000
azure-cognitive-services|cohere-command-a|Command A|131072||8192
azure-cognitive-services|cohere-embed-v-4-0|Embed v4|128000||1536
azure-cognitive-services|cohere-embed-v3-english|Embed v3 English|512||1024
azure-cognitive-services|cohere-embed-v3-multilingual|Embed v3 Multilingual|512||1024
azure-cognitive-services|deepseek-v3.2|DeepSeek-V3.2|128000||128000
azure-cognitive-services|deepseek-v3.2-speciale|DeepSeek-V3.2-Speciale|128000||128000
azure-cognitive-services|deepseek-v4-flash|DeepSeek-V4-Flash|1000000||384000
azure-cognitive-services|deepseek-v4-pro|DeepSeek-V4-Pro|1000000||384000
azure-cognitive-services|deepseek-v4.1-flash|DeepSeek-V4.1-Flash|1000000||128000
azure-cognitive-services|gpt-3.5-turbo-0125|GPT-3.5 Turbo 0125|16384||4096
azure-cognitive-services|gpt-3.5-turbo-1106|GPT-3.5 Turbo 1106|16384||4096
azure-cognitive-services|gpt-3.5-turbo-instruct|GPT-3.5 Turbo Instruct|4096||4096
azure-cognitive-services|gpt-4-turbo|GPT-4 Turbo|128000||4096
azure-cognitive-services|gpt-4-turbo-vision|GPT-4 Turbo Vision|128000||4096
azure-cognitive-services|gpt-4.1|GPT-4.1|1047576||32768
azure-cognitive-services|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
azure-cognitive-services|gpt-4.1-nano|GPT-4.1 nano|1047576||32768
azure-cognitive-services|gpt-4o|GPT-4o|128000||16384
azure-cognitive-services|gpt-4o-mini|GPT-4o mini|128000||16384
azure-cognitive-services|gpt-5|GPT-5|400000|272000|128000
azure-cognitive-services|gpt-5-codex|GPT-5-Codex|400000|272000|128000
azure-cognitive-services|gpt-5-mini|GPT-5 Mini|400000|272000|128000
azure-cognitive-services|gpt-5-nano|GPT-5 Nano|400000|272000|128000
azure-cognitive-services|gpt-5-pro|GPT-5 Pro|400000|272000|128000
azure-cognitive-services|gpt-5.1|GPT-5.1|400000|272000|128000
azure-cognitive-services|gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
azure-cognitive-services|gpt-5.1-codex-max|GPT-5.1 Codex Max|400000|272000|128000
azure-cognitive-services|gpt-5.1-codex-mini|GPT-5.1 Codex Mini|400000|272000|128000
azure-cognitive-services|gpt-5.1-fast|GPT-5.1 Fast|400000|272000|128000
azure-cognitive-services|gpt-5.2|GPT-5.2|400000|272000|128000
azure-cognitive-services|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
azure-cognitive-services|gpt-5.2-fast|GPT-5.2 Fast|400000|272000|128000
azure-cognitive-services|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
azure-cognitive-services|gpt-5.4|GPT-5.4|1050000|922000|128000
azure-cognitive-services|gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
azure-cognitive-services|gpt-5.4-mini|GPT-5.4 Mini|400000|272000|128000
azure-cognitive-services|gpt-5.4-mini-fast|GPT-5.4 Mini Fast|400000|272000|128000
azure-cognitive-services|gpt-5.4-nano|GPT-5.4 Nano|400000|272000|128000
azure-cognitive-services|gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
azure-cognitive-services|gpt-5.5|GPT-5.5|1050000|922000|128000
azure-cognitive-services|gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
azure-cognitive-services|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
azure-cognitive-services|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
azure-cognitive-services|gpt-5.6-sol-fast|GPT-5.6 Sol Fast|1050000|922000|128000
azure-cognitive-services|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
azure-cognitive-services|gpt-5.6-terra-fast|GPT-5.6 Terra Fast|1050000|922000|128000
azure-cognitive-services|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
azure-cognitive-services|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
azure-cognitive-services|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
azure-cognitive-services|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
azure-cognitive-services|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
azure-cognitive-services|gpt-chat-latest|GPT Chat Latest|400000|272000|128000
azure-cognitive-services|grok-4-1-fast-non-reasoning|Grok 4.1 Fast (Non-Reasoning)|128000|128000|8192
azure-cognitive-services|grok-4-1-fast-reasoning|Grok 4.1 Fast (Reasoning)|128000|128000|8192
azure-cognitive-services|grok-4-20-non-reasoning|Grok 4.20 (Non-Reasoning)|262000||8192
azure-cognitive-services|grok-4-20-reasoning|Grok 4.20 (Reasoning)|262000||8192
azure-cognitive-services|grok-4.6|Grok 4.6|200000||128000
azure-cognitive-services|grok-4.7|Grok 4.7|500000||500000
azure-cognitive-services|kimi-k2.5|Kimi K2.5|262144||262144
azure-cognitive-services|kimi-k2.6|Kimi K2.6|262144||262144
azure-cognitive-services|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
azure-cognitive-services|llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|128000||32768
azure-cognitive-services|llama-4-maverick-17b-128e-instruct-fp8|Llama 4 Maverick 17B 128E Instruct FP8|1000000||16384
azure-cognitive-services|llama-4-scout-17b-16e-instruct|Llama 4 Scout 17B 16E Instruct|128000||8192
azure-cognitive-services|ministral-3b|Ministral 3B|128000||8192
azure-cognitive-services|mistral-medium-2505|Mistral Medium 3|128000||128000
azure-cognitive-services|mistral-small-2503|Mistral Small 3.1|128000||32768
azure-cognitive-services|model-router|Model Router|200000||16384
azure-cognitive-services|o1||200000||100000
azure-cognitive-services|o3||200000||100000
azure-cognitive-services|o3-mini||200000||100000
azure-cognitive-services|o4-mini||200000||100000
azure-cognitive-services|phi-4|Phi-4|128000||4096
azure-cognitive-services|phi-4-mini|Phi-4-mini|128000||4096
azure-cognitive-services|phi-4-mini-reasoning|Phi-4-mini-reasoning|128000||4096
azure-cognitive-services|phi-4-multimodal|Phi-4-multimodal|128000||4096
azure-cognitive-services|phi-4-reasoning|Phi-4-reasoning|32000||4096
azure-cognitive-services|phi-4-reasoning-plus|Phi-4-reasoning-plus|32000||4096
azure-cognitive-services|text-embedding-3-large||8192||3072
azure-cognitive-services|text-embedding-3-small||8192||1536
azure-cognitive-services|text-embedding-ada-002||8192||1536
bailing|Ling-3.0-flash|Ling 3.0 Flash|262144||32768
bailing|Ling-3.0-flash-VL|Ling 3.0 Flash VL|262144||32768
bailing|Ling-3.0-tiny|Ling 3.0 Tiny|131072||32768
bailing|Ling-3.1-flash|Ling 3.1 Flash|1000000||32768
bailing|Ling-3.2-flash|Ling 3.2 Flash|1000000||32768
baseten|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||384000
baseten|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1048576||262144
baseten|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||32768
baseten|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||262144
baseten|deepseek-ai/DeepSeek-V4.1-Flash-1017-Fast|DeepSeek V4.1 Flash 1017 Fast|1048576||262144
baseten|deepseek-ai/DeepSeek-V4.1-Flash-Fast|DeepSeek V4.1 Flash Fast|1048576||32768
baseten|moonshotai/Kimi-K3|Kimi K3|1048576||262144
baseten|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||262144
baseten|nvidia/NVIDIA-Nemotron-3-Ultra-550B-A55B|Nemotron 3 Ultra|202800||202800
baseten|openai/gpt-oss-120b|OpenAI GPT 120B|128072||128072
baseten|zai-org/GLM-5.2|GLM 5.2|1048576||262144
baseten|zai-org/GLM-5.2-Fast|GLM 5.2 Fast|1048576||262144
baseten|zai-org/GLM-5.3|GLM 5.3|1048576||262144
baseten|zai-org/GLM-5.3-Fast|GLM 5.3 Fast|1048576||262144
baseten|zai-org/GLM-5.3-Flash|GLM 5.3 Flash|1048576||131072
bee|bee-brood|Bee Brood 1.0|262144||16384
bee|bee-buzz|Bee Buzz 1.0|262144||24576
bee|bee-cell|Bee Cell 1.0|131072||8192
bee|bee-comb|Bee Comb 2.0|262144||16384
bee|bee-hive|Bee Hive 1.0|262144||32768
bee|bee-swarm|Bee Swarm 1.0|1000000||64000
berget|Qwen/Qwen3.8-27B-FP8|Qwen3.8 27B|262144||65536
berget|google/gemma-4-31B-it|Gemma 4 31B Instruct|128000||8192
berget|mistralai/Mistral-Small-3.2-24B-Instruct-2506|Mistral Small 3.2 24B Instruct 2506|32000||8192
berget|moonshotai/Kimi-K3|Kimi K3|327680||32768
berget|zai-org/GLM-5.2|GLM-5.2|524288||32768
berget|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||16384
blueclaw|Qwen3.8-27B|Qwen3.8 27B|131072||32768
bothub|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
bothub|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
bothub|gemma-4-31b-it:free|Gemma 4 31B IT (free)|262144||32768
bothub|glm-5.3|GLM-5.3|1000000||131072
bothub|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
bothub|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
bothub|muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||943718
bothub|nemotron-3-ultra-550b-a55b:free|Nemotron 3 Ultra (free)|1000000||128000
boundless|claude-fable-5.1|Claude Fable 5.1|262144||128000
boundless|claude-opus-5|Claude Opus 5|262144||128000
boundless|claude-opus-5.5|Claude Opus 5.5|1000000||128000
boundless|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||384000
boundless|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
boundless|dsv4|DeepSeek V4 Flash 0731|1048576||384000
boundless|glm-5.2|GLM-5.2|1048576||131072
boundless|glm-5.3|GLM-5.3|1048576||131072
boundless|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
boundless|gpt-5.6-luna|GPT-5.6 Luna|262144||128000
boundless|gpt-5.6-sol|GPT-5.6 Sol|262144||128000
boundless|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
boundless|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
boundless|kimi-k3|Kimi K3|1048576||1048576
boundless|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
boundless|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
boundless|minimax-m3|MiniMax-M3|1048576||512000
boundless|nemotron3-super|Nemotron 3 Super 120B A12B|262144||262144
boundless|qwen3.6|Qwen3.6 35B-A3B|262144||65536
boundless|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
bumo|claude-fable-5|Claude Fable 5|1000000||128000
bumo|claude-fable-5-1|Claude Fable 5.1|1000000||128000
bumo|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
bumo|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
bumo|claude-opus-4-6|Claude Opus 4.6|1000000||128000
bumo|claude-opus-4-8|Claude Opus 4.8|1000000||128000
bumo|claude-opus-5-5|Claude Opus 5.5|1000000||128000
bumo|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
bumo|claude-sonnet-5|Claude Sonnet 5|1000000||128000
bumo|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
bumo|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
bumo|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
bumo|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
bumo|gpt-5.5|GPT-5.5|1050000|922000|128000
bumo|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
bumo|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
bumo|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
bumo|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
bumo|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
bumo|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
byteplus|deepseek-v4-1-flash-260910|DeepSeek V4.1 Flash|1000000||384000
byteplus|deepseek-v4-1-flash-261017|DeepSeek V4.1 Flash 1017|1000000||384000
byteplus|deepseek-v4-1-flash-economy-261017|DeepSeek V4.1 Flash 1017|1000000||384000
byteplus|deepseek-v4-flash-260425|DeepSeek V4 Flash|1000000||384000
byteplus|deepseek-v4-flash-ga-260731|DeepSeek V4 Flash 0731|1000000||384000
byteplus|deepseek-v4-pro-260425|DeepSeek V4 Pro|1000000||384000
byteplus|deepseek-v4-pro-ga-260813|DeepSeek V4 Pro 0813|1000000||384000
byteplus|dola-seed-2-1-turbo-260628|Seed 2.1 Turbo|256000||256000
byteplus|glm-5-2-260617|GLM-5.2|1000000||131072
byteplus|glm-5-3-flash-260828|GLM-5.3-Flash|1000000||131072
byteplus|seed-2-0-code-preview-260328|Seed 2.0 Code|262144||131072
byteplus|seed-2-0-lite-260428|Seed 2.0 Lite|256000||131072
byteplus|seed-2-0-mini-260428|Seed 2.0 Mini|256000||131072
byteplus|seed-2-0-pro-260328|Seed 2.0 Pro|256000||128000
cedarllm|qwen3.8-27b|Qwen3.8 27B|262144||32768
cerebras|gpt-oss-120b|GPT OSS 120B|131072||40960
cerebras|qwen-3.8-27b|Qwen3.8 27B|131072||40960
cheapaimodel|deepseek-v4-1-flash|DeepSeek V4.1 Flash|1000000||384000
cheapaimodel|glm-5.3|GLM-5.3|1000000||131072
cheapaimodel|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
cheapaimodel|grok-4.7|Grok 4.7|500000||500000
cheapaimodel|kimi-k3|Kimi K3|1048576||1048576
cheapest-token|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||1048576
cheapest-token|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
cheapest-token|glm-5.3|GLM5.3|1048576||128000
cheapest-token|glm-5.3-flash|GLM5.3 Flash|1048576||131072
cheapest-token|gpt-5.5|GPT-5.5|1050000|922000|128000
cheapest-token|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
cheapest-token|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
cheapest-token|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
cheapest-token|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
cheapest-token|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
cheapest-token|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
cheapest-token|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
cheapest-token|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
cheapest-token|grok-4.6|Grok 4.6|200000||128000
cheapest-token|grok-4.7|Grok 4.7|500000||500000
cheapest-token|kimi-k3|Kimi K3|1048576||1048576
cheapest-token|minimax-m3.1-flash|MiniMax M3.1-Flash|1048576||1048576
cheapest-token|nemotron-3.5-super-vl|NVIDIA Nemotron 3.5 Super VL|1048576||1048576
cheapest-token|qwen3.8-max|Qwen3.8-Max|1000000||262144
cheapllm|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
chutes|Qwen/Qwen3.5-27B-TEE|Qwen3.5 27B TEE|262144||262144
chutes|Qwen/Qwen3.5-397B-A17B-TEE|Qwen3.5 397B A17B TEE|262144||65536
chutes|Qwen/Qwen3.6-27B-TEE|Qwen3.6 27B TEE|262144||65536
chutes|Qwen/Qwen3.8-2.4T-A95B|Qwen3.8 2.4T A95B|1000000||131072
chutes|Qwen/Qwen3.8-27B-TEE|Qwen3.8 27B TEE|262144||65536
chutes|Qwen/Qwen3.8-Max-0902|Qwen3.8 Max 0902|1000000||131072
chutes|deepseek-ai/DeepSeek-V3.2-TEE|DeepSeek V3.2 TEE|131072||65536
chutes|deepseek-ai/DeepSeek-V4-Flash-0731-TEE|DeepSeek V4 Flash 0731 TEE|1048576||131072
chutes|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1000000||393216
chutes|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1000000||393216
chutes|google/gemma-4-31B-turbo-TEE|gemma 4 31B turbo TEE|131072||65536
chutes|moonshotai/Kimi-K2.6-TEE|Kimi K2.6 TEE|262144||65535
chutes|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||16384
chutes|moonshotai/Kimi-K3-TEE|Kimi K3 TEE|1048576||65535
chutes|tencent/Hy4|Hy4|1048576||65536
chutes|zai-org/GLM-5.1-TEE|GLM 5.1 TEE|202752||65535
chutes|zai-org/GLM-5.2-Fast|GLM 5.2 Fast|1048576||131072
chutes|zai-org/GLM-5.2-TEE|GLM 5.2 TEE|1048576||65535
chutes|zai-org/GLM-5.3|GLM 5.3|1048576||131072
clarifai|arcee_ai/AFM/models/trinity-mini|Trinity Mini|131072||131072
clarifai|clarifai/main/models/mm-poly-8b|MM Poly 8B|32768||4096
clarifai|deepseek-ai/deepseek-ocr/models/DeepSeek-OCR|DeepSeek OCR|8192||8192
clarifai|minimaxai/chat-completion/models/MiniMax-M2_5-high-throughput|MiniMax-M2.5 High Throughput|204800||131072
clarifai|mistralai/completion/models/Ministral-3-14B-Reasoning-2512|Ministral 3 14B Reasoning 2512|262144||262144
clarifai|mistralai/completion/models/Ministral-3-3B-Reasoning-2512|Ministral 3 3B Reasoning 2512|262144||262144
clarifai|moonshotai/chat-completion/models/Kimi-K2_6|Kimi K2.6|262144||262144
clarifai|openai/chat-completion/models/gpt-oss-120b-high-throughput|GPT OSS 120B High Throughput|131072||16384
clarifai|openai/chat-completion/models/gpt-oss-20b|GPT OSS 20B|131072||16384
clarifai|qwen/qwenCoder/models/Qwen3-Coder-30B-A3B-Instruct|Qwen3 Coder 30B A3B Instruct|262144||65536
clarifai|qwen/qwenLM/models/Qwen3-30B-A3B-Instruct-2507|Qwen3 30B A3B Instruct 2507|262144||262144
clarifai|qwen/qwenLM/models/Qwen3-30B-A3B-Thinking-2507|Qwen3 30B A3B Thinking 2507|262144||131072
claudinio|claudinio|Claudinio|256000||64000
claudinio|claudius|Claudius|256000||64000
cline-pass|cline-pass/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
cline-pass|cline-pass/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
cline-pass|cline-pass/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
cline-pass|cline-pass/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393216
cline-pass|cline-pass/glm-5.2|GLM-5.2|1000000||131072
cline-pass|cline-pass/glm-5.3|GLM-5.3|1000000||131072
cline-pass|cline-pass/glm-5.3-flash||1000000||131072
cline-pass|cline-pass/kimi-k2.6|Kimi K2.6|262144||262144
cline-pass|cline-pass/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
cline-pass|cline-pass/kimi-k3|Kimi K3|1048576||1048576
cline-pass|cline-pass/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||943718
cline-pass|cline-pass/mimo-v2.5|MiMo-V2.5|1048576||131072
cline-pass|cline-pass/mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
cline-pass|cline-pass/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
cline-pass|cline-pass/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
cline-pass|cline-pass/minimax-m3|MiniMax-M3|1048576||512000
cline-pass|cline-pass/minimax-m3.1-flash|MiniMax-M3.1-Flash|1048576||524288
cline-pass|cline-pass/muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||131072
cline-pass|cline-pass/qwen3.7-max|Qwen3.7 Max|1000000||131072
cline-pass|cline-pass/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
cline-pass|cline-pass/qwen3.8-max|Qwen3.8 Max|1000000||131072
cloudcode|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
cloudcode|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
cloudcode|glm-5.3|GLM-5.3|1000000||131072
cloudcode|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
cloudcode|glm-5v-turbo|GLM-5V-Turbo|200000||131072
cloudcode|mistral-large-4|Mistral Large 4|1048576||262144
cloudferro-sherlock|MiniMaxAI/MiniMax-M2.5|MiniMax-M2.5|196000|180000|16000
cloudferro-sherlock|meta-llama/Llama-3.3-70B-Instruct|Llama 3.3 70B Instruct|70000||70000
cloudferro-sherlock|openai/gpt-oss-120b|OpenAI GPT OSS 120B|131000||131000
cloudferro-sherlock|speakleash/Bielik-11B-v3.0-Instruct|Bielik 11B v3.0 Instruct|32000||32000
cloudferro-sherlock|zai-org/GLM-5.3|GLM-5.3|262144||131072
cloudflare-ai-gateway|alibaba/qwen3-max|Qwen3 Max|262144||65536
cloudflare-ai-gateway|alibaba/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
cloudflare-ai-gateway|alibaba/qwen3.7-max|Qwen3.7 Max|1000000||131072
cloudflare-ai-gateway|alibaba/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
cloudflare-ai-gateway|alibaba/qwen3.8-max|Qwen3.8 Max|1000000||131072
cloudflare-ai-gateway|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
cloudflare-ai-gateway|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
cloudflare-ai-gateway|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000||128000
cloudflare-ai-gateway|anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
cloudflare-ai-gateway|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
cloudflare-ai-gateway|anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
cloudflare-ai-gateway|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
cloudflare-ai-gateway|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
cloudflare-ai-gateway|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
cloudflare-ai-gateway|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
cloudflare-ai-gateway|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
cloudflare-ai-gateway|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|200000||64000
cloudflare-ai-gateway|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
cloudflare-ai-gateway|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
cloudflare-ai-gateway|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
cloudflare-ai-gateway|deepseek-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
cloudflare-ai-gateway|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|131072||131072
cloudflare-ai-gateway|fireworks/ember-1|Ember-1|1040000||131072
cloudflare-ai-gateway|google/gemini-2.5-flash|Gemini 2.5 Flash|1000000||65536
cloudflare-ai-gateway|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1000000||65536
cloudflare-ai-gateway|google/gemini-2.5-pro|Gemini 2.5 Pro|1000000||65536
cloudflare-ai-gateway|google/gemini-3-flash|Gemini 3 Flash Preview|1000000||65536
cloudflare-ai-gateway|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1000000||65536
cloudflare-ai-gateway|google/gemini-3.1-pro|Gemini 3.1 Pro Preview|1000000||65536
cloudflare-ai-gateway|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
cloudflare-ai-gateway|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
cloudflare-ai-gateway|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
cloudflare-ai-gateway|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
cloudflare-ai-gateway|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
cloudflare-ai-gateway|google/gemini-4-argon|Gemini 4 Argon|1048576||65536
cloudflare-ai-gateway|google/gemini-4-carbon|Gemini 4 Carbon|1048576||65536
cloudflare-ai-gateway|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
cloudflare-ai-gateway|meta/muse-ember-1.0|Muse Ember|1048576||524288
cloudflare-ai-gateway|meta/muse-spark-1.1|Muse Spark 1.1|1048576||131072
cloudflare-ai-gateway|meta/muse-spark-1.2|Muse Spark 1.2|1048576||131072
cloudflare-ai-gateway|meta/muse-spark-1.3|Muse Spark 1.3|1048576||131072
cloudflare-ai-gateway|meta/muse-spark-open|Muse Spark Open|1040000||131072
cloudflare-ai-gateway|meta/muse-wonder-1.0|Muse Wonder|1048576||131072
cloudflare-ai-gateway|minimax/m3.1-flash|MiniMax-M3.1-Flash|1000000||512000
cloudflare-ai-gateway|moonshotai/kimi-k3|Kimi K3|1048576||1048576
cloudflare-ai-gateway|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
cloudflare-ai-gateway|openai/gpt-4.1|GPT-4.1|1047576||32768
cloudflare-ai-gateway|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
cloudflare-ai-gateway|openai/gpt-4.1-nano|GPT-4.1 nano|1000000||32768
cloudflare-ai-gateway|openai/gpt-4o|GPT-4o|128000||16384
cloudflare-ai-gateway|openai/gpt-4o-mini|GPT-4o mini|128000||16384
cloudflare-ai-gateway|openai/gpt-5|GPT-5|128000||128000
cloudflare-ai-gateway|openai/gpt-5-mini|GPT-5 Mini|128000||128000
cloudflare-ai-gateway|openai/gpt-5-nano|GPT-5 Nano|128000||128000
cloudflare-ai-gateway|openai/gpt-5.1|GPT-5.1|128000||128000
cloudflare-ai-gateway|openai/gpt-5.4|GPT-5.4|1000000|922000|128000
cloudflare-ai-gateway|openai/gpt-5.4-mini|GPT-5.4 mini|128000||128000
cloudflare-ai-gateway|openai/gpt-5.4-nano|GPT-5.4 nano|128000||128000
cloudflare-ai-gateway|openai/gpt-5.4-pro|GPT-5.4 Pro|1000000|922000|128000
cloudflare-ai-gateway|openai/gpt-5.5|GPT-5.5|1000000|922000|128000
cloudflare-ai-gateway|openai/gpt-5.5-pro|GPT-5.5 Pro|1000000|922000|128000
cloudflare-ai-gateway|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
cloudflare-ai-gateway|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
cloudflare-ai-gateway|openai/o3|o3|200000||100000
cloudflare-ai-gateway|openai/o3-mini|o3-mini|200000||100000
cloudflare-ai-gateway|openai/o4-mini|o4-mini|200000||100000
cloudflare-ai-gateway|reflection-ai/beam-1.0-501b-a23b|Beam 1.0 501B A23B|262144||131072
cloudflare-ai-gateway|unbiased/pareto|Pareto|262144||131072
cloudflare-ai-gateway|xai/grok-4.20-0309-non-reasoning|Grok 4.20 (Non-Reasoning)|2000000||30000
cloudflare-ai-gateway|xai/grok-4.20-0309-reasoning|Grok 4.20 (Reasoning)|2000000||30000
cloudflare-ai-gateway|xai/grok-4.3|Grok 4.3|1000000||30000
cloudflare-ai-gateway|xai/grok-4.5|Grok 4.5|500000||500000
cloudflare-ai-gateway|xai/grok-4.6|Grok 4.6|500000||500000
cloudflare-ai-gateway|xai/grok-4.7|Grok 4.7|500000||500000
cloudflare-ai-gateway|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
cloudflare-workers-ai|@cf/aisingapore/gemma-sea-lion-v4-27b-it|Gemma Sea Lion V4 27B It|128000||128000
cloudflare-workers-ai|@cf/deepseek-ai/deepseek-r1-distill-qwen-32b|Deepseek R1 Distill Qwen 32B|80000||80000
cloudflare-workers-ai|@cf/deepseek-ai/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||1048576
cloudflare-workers-ai|@cf/deepseek-ai/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||1048576
cloudflare-workers-ai|@cf/deepseek-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
cloudflare-workers-ai|@cf/google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|256000||16384
cloudflare-workers-ai|@cf/ibm-granite/granite-4.0-h-micro|Granite 4.0 H Micro|131000||131000
cloudflare-workers-ai|@cf/meta/llama-3.1-8b-instruct-fp8|Llama 3.1 8B Instruct fp8|32000||32000
cloudflare-workers-ai|@cf/meta/llama-3.2-11b-vision-instruct|Llama 3.2 11B Vision Instruct|128000||128000
cloudflare-workers-ai|@cf/meta/llama-3.2-1b-instruct|Llama 3.2 1B Instruct|60000||60000
cloudflare-workers-ai|@cf/meta/llama-3.2-3b-instruct|Llama 3.2 3B Instruct|80000||80000
cloudflare-workers-ai|@cf/meta/llama-3.3-70b-instruct-fp8-fast|Llama 3.3 70B Instruct fp8 Fast|24000||24000
cloudflare-workers-ai|@cf/meta/llama-4-scout-17b-16e-instruct|Llama 4 Scout 17B 16E Instruct|131000||16384
cloudflare-workers-ai|@cf/meta/llama-guard-3-8b|Llama Guard 3 8B|131072||131072
cloudflare-workers-ai|@cf/mistralai/mistral-small-3.1-24b-instruct|Mistral Small 3.1 24B Instruct|128000||128000
cloudflare-workers-ai|@cf/moonshotai/kimi-k2.6|Kimi K2.6|262144||256000
cloudflare-workers-ai|@cf/moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
cloudflare-workers-ai|@cf/nvidia/nemotron-3-120b-a12b|Nemotron 3 Super 120B|256000||256000
cloudflare-workers-ai|@cf/openai/gpt-oss-120b|GPT OSS 120B|128000||16384
cloudflare-workers-ai|@cf/openai/gpt-oss-20b|GPT OSS 20B|128000||16384
cloudflare-workers-ai|@cf/qwen/qwen2.5-coder-32b-instruct|Qwen2.5 Coder 32B Instruct|32768||32768
cloudflare-workers-ai|@cf/qwen/qwen3-30b-a3b-fp8|Qwen3 30B A3b fp8|32768||32768
cloudflare-workers-ai|@cf/qwen/qwen3.8-27b|Qwen3.8 27B|262144||262144
cloudflare-workers-ai|@cf/qwen/qwq-32b|Qwq 32B|24000||24000
cloudflare-workers-ai|@cf/thinkingmachines/inkling-2-small|Inkling 2 Small|1048576||1048576
cloudflare-workers-ai|@cf/zai-org/glm-4.7-flash|GLM-4.7-Flash|131072||131072
cloudflare-workers-ai|@cf/zai-org/glm-5.2|Glm 5.2|262144||256000
cloudflare-workers-ai|@cf/zai-org/glm-5.3|Glm 5.3|1048576||1048576
cloudflare-workers-ai|@cf/zai-org/glm-5.3-flash|Glm 5.3 Flash|1048576||1048576
cohere|c4ai-aya-expanse-32b|Aya Expanse 32B|128000||4000
cohere|c4ai-aya-vision-32b|Aya Vision 32B|16000||4000
cohere|command-a-03-2025|Command A|256000||8000
cohere|command-a-plus-05-2026|Command A Plus|128000||64000
cohere|command-a-reasoning-08-2025|Command A Reasoning|256000||32000
cohere|command-a-translate-08-2025|Command A Translate|8000||8000
cohere|command-a-vision-07-2025|Command A Vision|128000||8000
cohere|command-r-08-2024|Command R|128000||4000
cohere|command-r-plus-08-2024|Command R+|128000||4000
cohere|command-r7b-12-2024|Command R7B|128000||4000
cohere|command-r7b-arabic-02-2025|Command R7B Arabic|128000||4000
cohere|north-mini-code-1-0|North Mini Code|256000||64000
cohere|north-small-translate-09-2026|North Small Translate|32768||16000
cohere|tiny-aya-earth|Tiny Aya Earth|8000||8000
cohere|tiny-aya-fire|Tiny Aya Fire|8000||8000
cohere|tiny-aya-global|Tiny Aya Global|8000||8000
cohere|tiny-aya-water|Tiny Aya Water|8000||8000
commandcode|MiniMaxAI/MiniMax-M2.5|MiniMax-M2.5|200000||131072
commandcode|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|200000||131072
commandcode|MiniMaxAI/MiniMax-M3|MiniMax-M3|1000000||512000
commandcode|Qwen/Qwen3.6-Plus|Qwen3.6 Plus|200000||65536
commandcode|Qwen/Qwen3.7-Flash|Qwen3.7 Flash|1000000|991808|131072
commandcode|Qwen/Qwen3.7-Max|Qwen3.7 Max|1000000||131072
commandcode|Qwen/Qwen3.7-Plus|Qwen3.7 Plus|1000000||64000
commandcode|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
commandcode|Qwen/Qwen3.8-Flash|Qwen3.8 Flash|1000000||131072
commandcode|Qwen/Qwen3.8-Max|Qwen3.8 Max|1000000||131072
commandcode|Qwen/Qwen3.8-Max-0902|Qwen3.8 Max 0902|1000000||131072
commandcode|Qwen/Qwen3.8-Max-Prime|Qwen 3.8 Max Prime|1000000||131072
commandcode|Qwen/Qwen3.8-Omni-Flash|Qwen3.8 Omni Flash|1000000||131072
commandcode|claude-fable-5|Claude Fable 5|1000000||128000
commandcode|claude-fable-5-1|Claude Fable 5.1|1000000||128000
commandcode|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
commandcode|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
commandcode|claude-opus-4-7|Claude Opus 4.7|1000000||128000
commandcode|claude-opus-4-8|Claude Opus 4.8|1000000||128000
commandcode|claude-opus-5|Claude Opus 5|1000000||128000
commandcode|claude-opus-5-5|Claude Opus 5.5|1000000||128000
commandcode|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
commandcode|claude-sonnet-5|Claude Sonnet 5|1000000||128000
commandcode|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
commandcode|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
commandcode|deepseek/deepseek-v4-flash-fast|DeepSeek V4 Flash Fast|1000000||384000
commandcode|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1000000||384000
commandcode|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
commandcode|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
commandcode|deepseek/deepseek-v4.1-flash-fast|DeepSeek V4.1 Flash Fast|1000000||384000
commandcode|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1000000||65536
commandcode|google/gemini-3.5-flash|Gemini 3.5 Flash|1000000||65536
commandcode|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1000000||65536
commandcode|google/gemini-3.6-flash|Gemini 3.6 Flash|1000000||65536
commandcode|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
commandcode|google/gemini-3.8-flash|Gemini 3.8 Flash|1000000||65536
commandcode|google/gemini-4-argon|Gemini 4 Argon|1000000||65536
commandcode|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
commandcode|gpt-5.4|GPT-5.4|400000||128000
commandcode|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
commandcode|gpt-5.5|GPT-5.5|400000||128000
commandcode|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
commandcode|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
commandcode|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
commandcode|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
commandcode|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
commandcode|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
commandcode|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
commandcode|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
commandcode|inclusionai/ling-3.1-flash|Ling 3.1 Flash|262144||32768
commandcode|inclusionai/ling-3.1-flash:free|Ling 3.1 Flash|262144||32768
commandcode|meituan/LongCat-2.0|LongCat-2.0|1000000||131072
commandcode|meta/muse-spark-1.1|Muse Spark 1.1|1048576||131072
commandcode|meta/muse-spark-1.2|Muse Spark 1.2|1048576||131072
commandcode|meta/muse-spark-1.2-contributor|Muse Spark 1.2 (Contributor)|1048576||131072
commandcode|meta/muse-spark-1.3|Muse Spark 1.3|1048576||131072
commandcode|meta/muse-spark-1.3-contributor|Muse Spark 1.3 (Contributor)|1048576||131072
commandcode|meta/muse-spark-open|Muse Spark Open|1048576||131072
commandcode|meta/muse-wonder-1.0|Muse Wonder|1048576||131072
commandcode|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||512000
commandcode|mistral/mistral-large-4|Mistral Large 4|524288||262144
commandcode|moonshotai/Kimi-K2.5|Kimi K2.5|256000||256000
commandcode|moonshotai/Kimi-K2.6|Kimi K2.6|256000||256000
commandcode|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|256000||256000
commandcode|moonshotai/Kimi-K2.7-Code-Highspeed|Kimi K2.7 Code Highspeed|262000||262000
commandcode|moonshotai/Kimi-K3|Kimi K3|1000000||1000000
commandcode|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
commandcode|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|1000000||128000
commandcode|nvidia/nemotron-3.5-super-vl|Nemotron 3.5 Super VL 120B A12B|262144||8192
commandcode|ornith/ornith-1.5-122b|Ornith 1.5 122B|262144||32768
commandcode|poolside/laguna-s-2.1-free|Laguna S 2.1|256000||32768
commandcode|reflection/beam:free|Beam 1.0|1048576||131072
commandcode|sakana/fugu-ultra|Fugu Ultra|1000000||128000
commandcode|stealth/glyph-cluster:free|Glyph Cluster|256000||256000
commandcode|stepfun/Step-3.5-Flash|Step 3.5 Flash|256000|256000|256000
commandcode|stepfun/Step-3.7-Flash|Step 3.7 Flash|256000|256000|256000
commandcode|stepfun/Step-5-Preview|Step 5 Preview|1000000|1000000|1000000
commandcode|tencent/hy3-paid|Hy3|256000|192000|128000
commandcode|tencent/hy4-preview|Hy4 preview|1024000||64000
commandcode|thinkingmachines/inkling|Inkling|256000||256000
commandcode|thinkingmachines/inkling-small|Inkling Small|1000000||1000000
commandcode|xai/grok-4.5|Grok 4.5|500000||500000
commandcode|xai/grok-4.6|Grok 4.6|500000||500000
commandcode|xai/grok-4.7|Grok 4.7|500000||500000
commandcode|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
commandcode|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
commandcode|xiaomi/mimo-v2.6-pro-ultraspeed|MiMo-V2.6-Pro-UltraSpeed|1048576||131072
commandcode|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
commandcode|z-ai/glm-5.3-flashx|GLM-5.3-FlashX|1000000||131072
commandcode|zai-org/GLM-5|GLM-5|200000||131072
commandcode|zai-org/GLM-5.2|GLM-5.2|1000000||131072
commandcode|zai-org/GLM-5.2-Fast|GLM-5.2-Fast|1000000||131072
commandcode|zai-org/GLM-5.3|GLM-5.3|1000000||131072
confidential-ai|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1000000||384000
coralbricks|deepseek-v4.1-flash-fast|DeepSeek V4.1 Flash|1048576||393216
cortecs|claude-4-5-sonnet|Claude Sonnet 4.5 (latest)|200000||64000
cortecs|claude-4-6-sonnet|Claude Sonnet 4.6|1000000||128000
cortecs|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
cortecs|claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
cortecs|claude-opus-5|Claude Opus 5|1000000||128000
cortecs|claude-opus-5.5|Claude Opus 5.5|1000000||128000
cortecs|claude-opus4-5|Claude Opus 4.5 (latest)|200000||64000
cortecs|claude-opus4-6|Claude Opus 4.6|1000000||128000
cortecs|claude-opus4-7|Claude Opus 4.7|1000000||128000
cortecs|claude-opus4-8|Claude Opus 4.8|1000000||128000
cortecs|claude-sonnet-5|Claude Sonnet 5|1000000||128000
cortecs|claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
cortecs|codestral-2508|Codestral 25.08|256000||256000
cortecs|deepseek-v3.2|DeepSeek V3.2|163840||65536
cortecs|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||384000
cortecs|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
cortecs|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||64000
cortecs|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
cortecs|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
cortecs|devstral-2512|Devstral 2|256000||256000
cortecs|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65535
cortecs|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65535
cortecs|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65535
cortecs|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65535
cortecs|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65535
cortecs|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65535
cortecs|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65535
cortecs|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65535
cortecs|gemini-4-argon|Gemini 4 Argon|1048576||65535
cortecs|gemini-4-carbon|Gemini 4 Carbon|1048576||65536
cortecs|gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
cortecs|gemma-3-27b-it|Gemma 3 27B IT|131000||110000
cortecs|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262000||81920
cortecs|gemma-4-31b-it|Gemma 4 31B IT|262000||262000
cortecs|glm-4.7-flash|GLM-4.7-Flash|203000||203000
cortecs|glm-5.2|GLM-5.2|1048576||1000000
cortecs|glm-5.3|GLM-5.3|1048576||131072
cortecs|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
cortecs|gpt-4.1|GPT-4.1|1047576||32768
cortecs|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
cortecs|gpt-4.1-nano|GPT-4.1 nano|1047576||32768
cortecs|gpt-4o|GPT-4o|128000||16000
cortecs|gpt-4o-mini|GPT-4o mini|128000||16000
cortecs|gpt-5|GPT-5|400000|272000|128000
cortecs|gpt-5-mini|GPT-5 Mini|400000|272000|128000
cortecs|gpt-5-nano|GPT-5 Nano|400000|272000|128000
cortecs|gpt-5.1|GPT-5.1|400000|272000|128000
cortecs|gpt-5.4|GPT-5.4|1050000||128000
cortecs|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
cortecs|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
cortecs|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
cortecs|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
cortecs|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
cortecs|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
cortecs|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
cortecs|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
cortecs|gpt-oss-120b|GPT OSS 120B|131000||131000
cortecs|gpt-oss-20b|GPT OSS 20B|131000||131000
cortecs|gpt-oss-safeguard-120b|GPT OSS Safeguard 120B|128000||128000
cortecs|hermes-4-405b|Hermes 4 405B|128000||128000
cortecs|inkling-2-small|Inkling 2 Small|1048000||131072
cortecs|kimi-k2.6|Kimi K2.6|256000||256000
cortecs|kimi-k2.7-code|Kimi K2.7 Code|256000||256000
cortecs|kimi-k3|Kimi K3|1048576||1048576
cortecs|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||500000
cortecs|kolibri-1||262144||81920
cortecs|llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|131000||131000
cortecs|minimax-m2|MiniMax-M2|400000||196000
cortecs|minimax-m2.1|MiniMax-M2.1|196000||196000
cortecs|minimax-m2.5|MiniMax-M2.5|196000||196000
cortecs|minimax-m3|MiniMax-M3|1000000||500000
cortecs|minimax-m3.1-flash|MiniMax-M3.1-Flash|1048576||500000
cortecs|ministral-14b-2512|Ministral 3 14B 2512|256000||256000
cortecs|ministral-3b-2512|Ministral 3 3B 2512|256000||256000
cortecs|ministral-8b-2512|Ministral 3 8B 2512|256000||256000
cortecs|mistral-7b-instruct-v0.2||32000||8192
cortecs|mistral-large-2402||32000||8192
cortecs|mistral-large-4-0|Mistral Large 4|1000000||262144
cortecs|mistral-medium-3.5||256000||256000
cortecs|mistral-small-2503||128000||128000
cortecs|mistral-small-2603|Mistral Small 4|262144||256000
cortecs|mistral-small-3.2-24b-instruct-2506||131000||131000
cortecs|mixtral-8x7B-instruct-v0.1|Mixtral 8x7B Instruct v0.1|32000||4096
cortecs|nemotron-nano-v2-12b||128000||128000
cortecs|nova-2-lite|Nova 2 Lite|1000000||65535
cortecs|nova-lite-v1|Nova Lite 1.0|300000||10000
cortecs|nova-micro-v1|Nova Micro 1.0|128000||10000
cortecs|nova-pro-v1|Nova Pro 1.0|300000||10000
cortecs|nvidia-nemotron-3-nano-30b-a3b||256000||256000
cortecs|pixtral-large-2502|Pixtral Large (25.02)|128000||128000
cortecs|qwen2.5-vl-72b-instruct||32000||32000
cortecs|qwen3-235b-a22b-instruct-2507|Qwen3 235B-A22B Instruct 2507|262000||262000
cortecs|qwen3-30b-a3b-instruct-2507||262000||262000
cortecs|qwen3-32b|Qwen3 32B|16384||16384
cortecs|qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|262144||262144
cortecs|qwen3-coder-next|Qwen3 Coder Next|256000||256000
cortecs|qwen3-vl-235b-a22b||256000||32768
cortecs|qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262000||65536
cortecs|qwen3.5-9b|Qwen3.5 9B|262000||262000
cortecs|qwen3.6-27b|Qwen3.6 27B|262000||262000
cortecs|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262000||32768
cortecs|qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||262144
cortecs|qwen3.8-27b|Qwen3.8 27B|1000000||500000
cortecs|qwen3guard-gen-0.6b||32000||32000
cortecs|qwen3guard-gen-8b||32000||32000
cortecs|voxtral-small-2507||32000||32000
crossmodel|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
crossmodel|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
crossmodel|anthropic/claude-fable-5-2|Claude Fable 5.2|1000000||128000
crossmodel|anthropic/claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
crossmodel|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
crossmodel|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
crossmodel|anthropic/claude-opus-4-8|Claude Opus 4.8|1000000||128000
crossmodel|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
crossmodel|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
crossmodel|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|1000000||128000
crossmodel|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
crossmodel|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
crossmodel|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
crossmodel|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
crossmodel|gemini/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
crossmodel|gemini/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
crossmodel|gemini/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
crossmodel|gemini/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
crossmodel|gemini/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
crossmodel|gemini/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
crossmodel|gemini/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
crossmodel|gemini/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
crossmodel|gemini/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
crossmodel|gemini/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
crossmodel|gemini/gemini-4-argon|Gemini 4 Argon|1048576||65536
crossmodel|gemini/gemini-4-carbon|Gemini 4 Carbon|1048576||65536
crossmodel|gemini/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
crossmodel|minimax/minimax-m2.7|MiniMax-M2.7|204800||131072
crossmodel|minimax/minimax-m3|MiniMax-M3|1024000||512000
crossmodel|moonshot/kimi-k2.6|Kimi K2.6|262000||262000
crossmodel|moonshot/kimi-k2.7-code|Kimi K2.7 Code|262000||262000
crossmodel|moonshot/kimi-k3|Kimi K3|1048576||1048576
crossmodel|moonshot/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
crossmodel|openai/gpt-4o-mini|GPT-4o mini|128000||16384
crossmodel|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
crossmodel|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
crossmodel|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
crossmodel|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
crossmodel|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
crossmodel|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
crossmodel|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
crossmodel|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
crossmodel|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
crossmodel|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
crossmodel|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
crossmodel|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
crossmodel|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
crossmodel|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
crossmodel|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||65536
crossmodel|qwen/qwen3.7-flash|Qwen3.7 Flash|1000000|991808|65536
crossmodel|qwen/qwen3.7-max|Qwen3.7 Max|1000000||65536
crossmodel|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
crossmodel|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
crossmodel|qwen/qwen3.8-max|Qwen3.8 Max|1000000||131072
crossmodel|qwen/qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
crossmodel|qwen/qwen4-max|Qwen4 Max|1000000||393216
crossmodel|tencent/hy3|Hy3|262144|192000|131072
crossmodel|tencent/hy4|Hy4|1048576|983010|65536
crossmodel|tencent/hy4-flash|Hy4 flash|1048576|983040|65536
crossmodel|x-ai/grok-4.3|Grok 4.3|1000000||1000000
crossmodel|x-ai/grok-4.5|Grok 4.5|500000||500000
crossmodel|x-ai/grok-4.6|Grok 4.6|500000||500000
crossmodel|x-ai/grok-4.7|Grok 4.7|500000||500000
crossmodel|x-ai/grok-build-0.1|Grok Build 0.1|256000||256000
crossmodel|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
crossmodel|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
crossmodel|z-ai/glm-4.7|GLM-4.7|200000||128000
crossmodel|z-ai/glm-5|GLM-5|200000||128000
crossmodel|z-ai/glm-5-turbo|GLM-5-Turbo|200000||128000
crossmodel|z-ai/glm-5.1|GLM-5.1|200000||128000
crossmodel|z-ai/glm-5.2|GLM-5.2|1000000||128000
crossmodel|z-ai/glm-5.3|GLM-5.3|1000000||128000
crossmodel|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||128000
crusoe|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507|262144||16384
crusoe|deepseek-ai/DeepSeek-V3-0324|DeepSeek V3 0324|163840||163840
crusoe|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
crusoe|meta-llama/Llama-3.3-70B-Instruct|Llama-3.3-70B-Instruct|128000||4096
crusoe|moonshotai/Kimi-K2.6|Kimi K2.6|262144||262144
crusoe|nvidia/NVIDIA-Nemotron-3-Nano-30B-A3B|Nemotron 3 Nano 30B A3B|262144||262144
crusoe|nvidia/NVIDIA-Nemotron-3-Super-120B-A12B|Nemotron 3 Super 120B A12B|262144||262144
crusoe|nvidia/Nemotron-3-Nano-Omni-Reasoning-30B-A3B|Nemotron 3 Nano Omni 30B A3B Reasoning|256000||65536
crusoe|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
crusoe|zai/GLM-5.1|GLM-5.1|200000||131072
crusoe|zai/GLM-5.2|GLM-5.2|1000000||131072
daoxe|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
daoxe|claude-opus-4-8|Claude Opus 4.8|1000000||128000
daoxe|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
daoxe|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
daoxe|gpt-5.4|GPT-5.4|1050000|922000|128000
daoxe|gpt-5.5|GPT-5.5|1050000|922000|128000
daoxe|grok-4.3|Grok 4.3|1000000||30000
daoxe|grok-4.5|Grok 4.5|500000||500000
daoxe|kimi-k2.5|Kimi K2.5|262144||262144
databricks|databricks-claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
databricks|databricks-claude-opus-4-1|Claude Opus 4.1 (latest)|200000||32000
databricks|databricks-claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
databricks|databricks-claude-opus-4-6|Claude Opus 4.6|1000000||128000
databricks|databricks-claude-opus-4-7|Claude Opus 4.7|1000000||128000
databricks|databricks-claude-sonnet-4|Claude Sonnet 4|200000||64000
databricks|databricks-claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
databricks|databricks-claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
databricks|databricks-gemini-2-5-flash|Gemini 2.5 Flash|1048576||65536
databricks|databricks-gemini-2-5-pro|Gemini 2.5 Pro|1048576||65536
databricks|databricks-gemini-3-1-flash-lite|Gemini 3.1 Flash Lite Preview|1048576||65536
databricks|databricks-gemini-3-1-flash-lite-fast|Gemini 3.1 Flash Lite Preview Fast|1048576||65536
databricks|databricks-gemini-3-1-pro|Gemini 3.1 Pro Preview|1048576||65536
databricks|databricks-gemini-3-1-pro-fast|Gemini 3.1 Pro Preview Fast|1048576||65536
databricks|databricks-gemini-3-5-flash|Gemini 3.5 Flash|1048576||65536
databricks|databricks-gemini-3-5-flash-fast|Gemini 3.5 Flash Fast|1048576||65536
databricks|databricks-gemini-3-flash|Gemini 3 Flash Preview|1048576||65536
databricks|databricks-gemini-3-flash-fast|Gemini 3 Flash Preview Fast|1048576||65536
databricks|databricks-gemini-3-pro|Gemini 3 Pro Preview|1048576||65536
databricks|databricks-glm-5-2|GLM-5.2|1000000||131072
databricks|databricks-glm-5-2-fast|GLM-5.2 Fast|1000000||131072
databricks|databricks-gpt-5|GPT-5|400000|272000|128000
databricks|databricks-gpt-5-1|GPT-5.1|400000|272000|128000
databricks|databricks-gpt-5-1-fast|GPT-5.1 Fast|400000|272000|128000
databricks|databricks-gpt-5-2|GPT-5.2|400000|272000|128000
databricks|databricks-gpt-5-2-fast|GPT-5.2 Fast|400000|272000|128000
databricks|databricks-gpt-5-4|GPT-5.4|1050000|922000|128000
databricks|databricks-gpt-5-4-fast|GPT-5.4 Fast|1050000|922000|128000
databricks|databricks-gpt-5-4-mini|GPT-5.4 mini|400000|272000|128000
databricks|databricks-gpt-5-4-mini-fast|GPT-5.4 mini Fast|400000|272000|128000
databricks|databricks-gpt-5-4-nano|GPT-5.4 nano|400000|272000|128000
databricks|databricks-gpt-5-5|GPT-5.5|1050000|922000|128000
databricks|databricks-gpt-5-5-fast|GPT-5.5 Fast|1050000|922000|128000
databricks|databricks-gpt-5-6-luna|GPT-5.6 Luna|1050000|922000|128000
databricks|databricks-gpt-5-6-luna-fast|GPT-5.6 Luna Fast|1050000|922000|128000
databricks|databricks-gpt-5-6-sol|GPT-5.6 Sol|1050000|922000|128000
databricks|databricks-gpt-5-6-sol-fast|GPT-5.6 Sol Fast|1050000|922000|128000
databricks|databricks-gpt-5-6-terra|GPT-5.6 Terra|1050000|922000|128000
databricks|databricks-gpt-5-6-terra-fast|GPT-5.6 Terra Fast|1050000|922000|128000
databricks|databricks-gpt-5-fast|GPT-5 Fast|400000|272000|128000
databricks|databricks-gpt-5-mini|GPT-5 Mini|400000|272000|128000
databricks|databricks-gpt-5-mini-fast|GPT-5 Mini Fast|400000|272000|128000
databricks|databricks-gpt-5-nano|GPT-5 Nano|400000|272000|128000
databricks|databricks-gpt-oss-120b|GPT OSS 120B|131072||25000
databricks|databricks-gpt-oss-20b|GPT OSS 20B|131072||25000
databricks|databricks-kimi-k2-7-code|Kimi K2.7 Code|262144||262144
deepinfra|ByteDance/Seed-2.0-code|Seed 2.0 Code|256000||131072
deepinfra|ByteDance/Seed-2.0-mini|Seed 2.0 Mini|256000||32000
deepinfra|ByteDance/Seed-2.0-pro|Seed 2.0 Pro|256000||128000
deepinfra|MiniMaxAI/MiniMax-M2.5|MiniMax M2.5|196608||131072
deepinfra|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|196608||131072
deepinfra|MiniMaxAI/MiniMax-M3|MiniMax-M3|524288||512000
deepinfra|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507|262144||16384
deepinfra|Qwen/Qwen3-30B-A3B|Qwen3 30B A3B|40960||16384
deepinfra|Qwen/Qwen3-32B|Qwen3 32B|40960||16384
deepinfra|Qwen/Qwen3-Coder-480B-A35B-Instruct-Turbo|Qwen3 Coder 480B A35B Instruct Turbo|262144||66536
deepinfra|Qwen/Qwen3-Max|Qwen3 Max|256000||65536
deepinfra|Qwen/Qwen3-Next-80B-A3B-Instruct|Qwen3-Next 80B-A3B Instruct|262144||32768
deepinfra|Qwen/Qwen3-VL-235B-A22B-Instruct|Qwen3 VL 235B A22B Instruct|262144||32768
deepinfra|Qwen/Qwen3-VL-30B-A3B-Instruct|Qwen3 VL 30B A3B Instruct|262144||32768
deepinfra|Qwen/Qwen3.5-122B-A10B|Qwen3.5 122B-A10B|262144||65536
deepinfra|Qwen/Qwen3.5-27B|Qwen3.5 27B|262144||65536
deepinfra|Qwen/Qwen3.5-35B-A3B|Qwen 3.5 35B A3B|262144||81920
deepinfra|Qwen/Qwen3.5-397B-A17B|Qwen 3.5 397B A17B|262144||81920
deepinfra|Qwen/Qwen3.5-9B|Qwen3.5 9B|262144||65536
deepinfra|Qwen/Qwen3.6-27B|Qwen3.6 27B|262144||65536
deepinfra|Qwen/Qwen3.6-35B-A3B|Qwen3.6 35B A3B|262144||81920
deepinfra|Qwen/Qwen3.7-Max|Qwen3.7 Max|256000||131072
deepinfra|Qwen/Qwen3.8-2.4T-A95B|Qwen3.8 2.4T A95B|262144||131072
deepinfra|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
deepinfra|Qwen/Qwen3.8-Flash|Qwen3.8 Flash|1000000||131072
deepinfra|Qwen/Qwen3.8-Max|Qwen3.8 Max|256000||131072
deepinfra|Qwen/Qwen4-Max|Qwen4 Max|1000000||262144
deepinfra|XiaomiMiMo/MiMo-V2.5|MiMo-V2.5|262144||16384
deepinfra|XiaomiMiMo/MiMo-V2.5-Pro|MiMo-V2.5-Pro|1048576||16384
deepinfra|XiaomiMiMo/MiMo-V2.6-Flash|MiMo-V2.6-Flash|1048576||131072
deepinfra|XiaomiMiMo/MiMo-V2.6-Pro|MiMo-V2.6-Pro|1048576||131072
deepinfra|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
deepinfra|deepseek-ai/DeepSeek-R1-0528|DeepSeek-R1-0528|163840||64000
deepinfra|deepseek-ai/DeepSeek-V3|DeepSeek-V3|163840||8192
deepinfra|deepseek-ai/DeepSeek-V3-0324|DeepSeek V3 0324|163840||163840
deepinfra|deepseek-ai/DeepSeek-V3.1|DeepSeek-V3.1|163840||8192
deepinfra|deepseek-ai/DeepSeek-V3.2|DeepSeek-V3.2|163840||64000
deepinfra|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1048576||16384
deepinfra|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||384000
deepinfra|deepseek-ai/DeepSeek-V4-Flash-Vision-Exp|DeepSeek V4 Flash Vision Exp|1048576||384000
deepinfra|deepseek-ai/DeepSeek-V4-Pro|DeepSeek V4 Pro|1048576||16384
deepinfra|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1048576||384000
deepinfra|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
deepinfra|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
deepinfra|google/gemma-3-12b-it|Gemma 3 12B IT|131072||131072
deepinfra|google/gemma-3-27b-it|Gemma 3 27B IT|131072||131072
deepinfra|google/gemma-3-4b-it|Gemma 3 4B IT|131072||131072
deepinfra|google/gemma-4-26B-A4B-it|Gemma 4 26B A4B IT|262144||32768
deepinfra|google/gemma-4-31B-it|Gemma 4 31B IT|262144||32768
deepinfra|google/gemma-4-E4B-it|Gemma 4 E4B IT|131072||8192
deepinfra|meta-llama/Llama-3.3-70B-Instruct-Turbo|Llama 3.3 70B Turbo|131072||16384
deepinfra|meta-llama/Llama-4-Maverick-17B-128E-Instruct-FP8|Llama 4 Maverick 17B FP8|1048576||16384
deepinfra|meta-llama/Llama-4-Scout-17B-16E-Instruct|Llama 4 Scout 17B|327680||16384
deepinfra|meta-llama/Llama-Guard-4-12B|Llama Guard 4 12B|163840||163840
deepinfra|mistralai/Mistral-Small-24B-Instruct-2501|Mistral Small 3|32768||16384
deepinfra|moonshotai/Kimi-K2.5|Kimi K2.5|262144||32768
deepinfra|moonshotai/Kimi-K2.6|Kimi K2.6|262144||16384
deepinfra|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
deepinfra|moonshotai/Kimi-K3|Kimi K3|1048576||1048576
deepinfra|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||943718
deepinfra|nvidia/Llama-3.3-Nemotron-Super-49B-v1.5|Llama 3.3 Nemotron Super 49B v1.5|131072||131072
deepinfra|nvidia/Nemotron-3-Nano-30B-A3B|Nemotron 3 Nano 30B A3B|262144||262144
deepinfra|nvidia/Nemotron-3-Nano-Omni-30B-A3B-Reasoning|Nemotron 3 Nano Omni 30B A3B Reasoning|262144||65536
deepinfra|openai/gpt-oss-120b|GPT OSS 120B|131072||16384
deepinfra|openai/gpt-oss-20b|GPT OSS 20B|131072||16384
deepinfra|stepfun-ai/Step-3.7-Flash|Step 3.7 Flash|262144||256000
deepinfra|stepfun-ai/Step-5-Preview|Step 5 Preview|1048576||1000000
deepinfra|tencent/Hy3|Hy3|262144|192000|128000
deepinfra|tencent/Hy4-preview|Hy4 preview|1048576||64000
deepinfra|thinkingmachines/Inkling|Inkling|524288||524288
deepinfra|thinkingmachines/Inkling-2-Small|Inkling 2 Small|1048576||131072
deepinfra|thinkingmachines/Inkling-Small|Inkling Small|524288||524288
deepinfra|zai-org/GLM-4.6|GLM-4.6|202752||131072
deepinfra|zai-org/GLM-4.7|GLM-4.7|202752||16384
deepinfra|zai-org/GLM-4.7-Flash|GLM-4.7-Flash|202752||16384
deepinfra|zai-org/GLM-5|GLM-5|202752||16384
deepinfra|zai-org/GLM-5.1|GLM-5.1|202752||16384
deepinfra|zai-org/GLM-5.2|GLM-5.2|1048576||32768
deepinfra|zai-org/GLM-5.3|GLM-5.3|1048576||131072
deepinfra|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||131072
deepseek|deepseek-flash|DeepSeek V4.1 Flash 1017|1048576||393216
deepseek|deepseek-v4-flash|DeepSeek V4 Flash|1048576||393216
deepseek|deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1048576||393216
deepseek|deepseek-v4-pro|DeepSeek V4 Pro|1048576||393216
digitalocean|all-mini-lm-l6-v2|All-MiniLM-L6-v2|256||384
digitalocean|anthropic-claude-4.5-sonnet|Anthropic Claude 4.5 Sonnet|200000||64000
digitalocean|anthropic-claude-4.6-sonnet|Anthropic Claude Sonnet 4.6|200000||8192
digitalocean|anthropic-claude-5-sonnet|Anthropic Claude Sonnet 5|1000000||128000
digitalocean|anthropic-claude-5.5-haiku|Anthropic Claude 5.5 Haiku|1000000||128000
digitalocean|anthropic-claude-fable-5|Anthropic Claude Fable 5|1000000||128000
digitalocean|anthropic-claude-fable-5.1|Anthropic Claude Fable 5.1|1000000||128000
digitalocean|anthropic-claude-fable-5.2|Anthropic Claude Fable 5.2|1000000||128000
digitalocean|anthropic-claude-haiku-4.5|Anthropic Claude Haiku 4.5|200000||8192
digitalocean|anthropic-claude-opus-4.5|Anthropic Claude Opus 4.5|200000||8192
digitalocean|anthropic-claude-opus-4.6|Anthropic Claude Opus 4.6|200000||8192
digitalocean|anthropic-claude-opus-4.7|Anthropic Claude Opus 4.7|200000||8192
digitalocean|anthropic-claude-opus-4.8|Anthropic Claude Opus 4.8|1000000||128000
digitalocean|anthropic-claude-opus-5|Anthropic Claude Opus 5|1000000||128000
digitalocean|anthropic-claude-opus-5.5|Anthropic Claude Opus 5.5|1000000||128000
digitalocean|anthropic-claude-sonnet-5.5|Anthropic Claude Sonnet 5.5|1000000||128000
digitalocean|arcee-trinity-large-thinking|Arcee Trinity Large Thinking (Public Preview)|128000||32000
digitalocean|bge-m3|BGE M3|8192||1024
digitalocean|bge-reranker-v2-m3|BGE Reranker v2 M3|8192||1
digitalocean|deepseek-3.2|Deepseek 3.2|163840||163840
digitalocean|deepseek-4-flash|Deepseek V4 Flash|1048576||384000
digitalocean|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||1048576
digitalocean|deepseek-v4-pro|Deepseek V4 Pro|1048576||384000
digitalocean|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||1048576
digitalocean|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||1048576
digitalocean|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
digitalocean|e5-large-v2|E5 Large v2|512||1024
digitalocean|gemma-4-31B-it|Gemma 4|256000||8192
digitalocean|glm-5.2|GLM-5.2|262144||131072
digitalocean|glm-5.3|GLM5.3|1048576||128000
digitalocean|glm-5.3-flash|GLM5.3 Flash|1048576||131072
digitalocean|gte-large-en-v1.5|GTE Large (v1.5)|8192||1024
digitalocean|kimi-k2.6|Kimi K2.6|262144||262144
digitalocean|kimi-k3|Kimi K3|1048576||1048576
digitalocean|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
digitalocean|llama-4-maverick|Llama 4 Maverick|128000||16384
digitalocean|mimo-v2.5-pro|MiMo V2.5 Pro|262144||262144
digitalocean|minimax-m2.5|MiniMax M2.5 (Public Preview)|65536||65536
digitalocean|minimax-m3.1-flash|MiniMax M3.1-Flash (Public Preview)|1048576||1048576
digitalocean|mistral-3-14B|Ministral 3 14B|262144||128000
digitalocean|multi-qa-mpnet-base-dot-v1|Multi-QA-mpnet-base-dot-v1|512||768
digitalocean|nemotron-3-nano-omni|Nemotron 3 Nano Omni|65536||65536
digitalocean|nemotron-3-ultra-550b|Nemotron 3 Ultra|131072||131072
digitalocean|nemotron-3.5-super-vl|NVIDIA Nemotron 3.5 Super VL|1048576||1048576
digitalocean|nemotron-nano-12b-v2-vl|Nemotron-nano 12b v2-vl|128000||16384
digitalocean|openai-gpt-4.1|OpenAI GPT-4.1|1047576||32768
digitalocean|openai-gpt-4o|OpenAI GPT-4o|128000||16384
digitalocean|openai-gpt-4o-mini|OpenAI GPT-4o mini|128000||16384
digitalocean|openai-gpt-5|OpenAI GPT-5|400000|272000|128000
digitalocean|openai-gpt-5-mini|OpenAI GPT-5 Mini|400000|272000|128000
digitalocean|openai-gpt-5-nano|OpenAI GPT-5 Nano|400000|272000|128000
digitalocean|openai-gpt-5.2|OpenAI GPT-5.2|400000|272000|128000
digitalocean|openai-gpt-5.2-pro|OpenAI GPT-5.2 Pro|400000|272000|128000
digitalocean|openai-gpt-5.3-codex|OpenAI GPT-5.3 Codex|400000|272000|128000
digitalocean|openai-gpt-5.4|OpenAI GPT-5.4|400000||128000
digitalocean|openai-gpt-5.4-mini|OpenAI GPT-5.4 Mini|400000|272000|128000
digitalocean|openai-gpt-5.4-nano|OpenAI GPT-5.4 Nano|400000|272000|128000
digitalocean|openai-gpt-5.4-pro|OpenAI GPT-5.4 Pro|1050000|922000|128000
digitalocean|openai-gpt-5.5|OpenAI GPT-5.5|1000000||128000
digitalocean|openai-gpt-5.6-luna|OpenAI GPT-5.6 Luna|1050000|922000|128000
digitalocean|openai-gpt-5.6-sol|OpenAI GPT-5.6 Sol|1050000|922000|128000
digitalocean|openai-gpt-5.6-terra|OpenAI GPT-5.6 Terra|1050000|922000|128000
digitalocean|openai-gpt-6-1-sol|OpenAI GPT-6.1 Sol|1050000|922000|128000
digitalocean|openai-gpt-6-astra|OpenAI GPT-6 Astra|1050000|922000|128000
digitalocean|openai-gpt-6-luna|OpenAI GPT-6 Luna|1050000|922000|128000
digitalocean|openai-gpt-6-sol|OpenAI GPT-6 Sol|1050000|922000|128000
digitalocean|openai-gpt-6.1-terra|OpenAI GPT-6.1 Terra|1050000|922000|128000
digitalocean|openai-gpt-oss-120b|OpenAI GPT-oss-120b|128000||4096
digitalocean|openai-gpt-oss-20b|OpenAI GPT-oss-20b|128000||4096
digitalocean|openai-o1|OpenAI o1|200000||100000
digitalocean|openai-o3|OpenAI o3|200000||100000
digitalocean|openai-o3-mini|OpenAI o3 mini|200000||100000
digitalocean|qwen3-embedding-0.6b|Qwen3 Embedding 0.6B|8000||1024
digitalocean|qwen3-tts-voicedesign|Qwen3 TTS VoiceDesign|32768||1
digitalocean|qwen3.5-397b-a17b|Qwen 3.5 397B A17B|131072||131072
digitalocean|qwen3.8-max|Qwen3.8-Max|1000000||262144
digitalocean|reflection-beam|Beam|1048576||1048576
digitalocean|stable-diffusion-3.5-large|Stable Diffusion 3.5 Large|256||1
digitalocean|wan2-2-t2v-a14b|Wan2.2-T2V-A14B|100||1
dinference|glm-4.7|GLM-4.7|200000||128000
dinference|glm-5|GLM-5|200000||128000
dinference|glm-5.1|GLM-5.1|200000||128000
dinference|glm-5.2|GLM-5.2|1000000||128000
dinference|gpt-oss-120b|GPT OSS 120B|131072||131072
dinference|minimax-m2.5|MiniMax-M2.5|200000||32000
dothoosh|claude-fable-5-1|Claude Fable 5.1|1000000||128000
dothoosh|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
dothoosh|claude-opus-5-5|Claude Opus 5.5|1000000||128000
dothoosh|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
dothoosh|deepseek-flash|DeepSeek V4.1 Flash 1017|1048576||393216
dothoosh|deepseek-v4-pro|DeepSeek V4 Pro|1048576||393216
dothoosh|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
dothoosh|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
dothoosh|gemini-4-argon|Gemini 4 Argon|1048576||65536
dothoosh|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
dothoosh|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
dothoosh|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
dothoosh|kimi-k2.6|Kimi K2.6|262144||262144
dothoosh|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
dothoosh|kimi-k3|Kimi K3|1048576||1048576
dothoosh|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
doubleword|Qwen/Qwen3-Embedding-8B|Qwen3 Embedding 8B|32768||
doubleword|Qwen/Qwen3-VL-235B-A22B-Instruct-FP8|Qwen3 VL 235B A22B Instruct|131072||32768
doubleword|Qwen/Qwen3.5-35B-A3B-FP8-dottxt|Qwen3.5 35B A3B dottxt|262144||65536
doubleword|Qwen/Qwen3.6-35B-A3B-FP8|Qwen3.6 35B-A3B|262144||65536
doubleword|Qwen/Qwen3.8-27B-FP8|Qwen3.8 27B|262144||32768
doubleword|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1000000||384000
doubleword|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1000000||384000
doubleword|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1000000||384000
doubleword|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
doubleword|google/gemma-4-31B-it|Gemma 4 31B IT|262144||32768
doubleword|meta-models/Muse-Glimmer-30B|Muse Glimmer 30B|131072||131072
doubleword|meta/muse-spark-open|Muse Spark Open|1048576||131072
doubleword|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
doubleword|moonshotai/kimi-k3|Kimi K3|1048576||1048576
doubleword|nvidia/NVIDIA-Nemotron-3-Ultra-550B-A55B-NVFP4|Nemotron 3 Ultra 550B A55B|1000000||128000
doubleword|zai-org/GLM-5.2-FP8|GLM-5.2|1000000||131072
doubleword|zai-org/GLM-5.3|GLM-5.3|1000000||131072
doubleword|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1000000||131072
drun|public/deepseek-r1|DeepSeek R1|131072||32000
drun|public/deepseek-v3|DeepSeek V3|131072||8192
drun|public/minimax-m25|MiniMax M2.5|204800||131072
ebcloud|DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||384000
ebcloud|DeepSeek-V4-Pro|DeepSeek V4 Pro|1000000||384000
ebcloud|GLM-5.1||200000||131072
ebcloud|Kimi-K2.6|Kimi K2.6|262144||262144
echo|echo|Echo|262144||65536
edenai|amazon/amazon.nova-lite-v1:0|Nova Lite|300000||10000
edenai|amazon/amazon.nova-lite-v1:0@us|Nova Lite (US)|300000||10000
edenai|amazon/amazon.nova-micro-v1:0|Nova Micro|128000||10000
edenai|amazon/amazon.nova-micro-v1:0@us|Nova Micro (US)|128000||10000
edenai|amazon/amazon.nova-pro-v1:0|Nova Pro|300000||10000
edenai|amazon/amazon.nova-pro-v1:0@us|Nova Pro (US)|300000||10000
edenai|amazon/google.gemma-3-12b-it|Gemma 3 12B IT (Amazon Bedrock)|128000||128000
edenai|amazon/google.gemma-3-12b-it@us|Gemma 3 12B IT (Amazon Bedrock, US)|128000||128000
edenai|amazon/google.gemma-3-27b-it|Gemma 3 27B IT (Amazon Bedrock)|128000||128000
edenai|amazon/google.gemma-3-27b-it@us|Gemma 3 27B IT (Amazon Bedrock, US)|128000||128000
edenai|amazon/google.gemma-3-4b-it|Gemma 3 4B IT (Amazon Bedrock)|128000||128000
edenai|amazon/google.gemma-3-4b-it@us|Gemma 3 4B IT (Amazon Bedrock, US)|128000||128000
edenai|amazon/mistral.pixtral-large-2502-v1:0|Pixtral Large (25.02) (Amazon Bedrock)|128000||8192
edenai|amazon/mistral.pixtral-large-2502-v1:0@us|Pixtral Large (25.02) (Amazon Bedrock, US)|128000||8192
edenai|amazon/mistral.voxtral-mini-3b-2507|Voxtral Mini 3B 2507 (Amazon Bedrock)|32768||32768
edenai|amazon/mistral.voxtral-mini-3b-2507@us|Voxtral Mini 3B 2507 (Amazon Bedrock, US)|32768||32768
edenai|amazon/mistral.voxtral-small-24b-2507|Voxtral Small 24B 2507 (Amazon Bedrock)|32768||32768
edenai|amazon/mistral.voxtral-small-24b-2507@us|Voxtral Small 24B 2507 (Amazon Bedrock, US)|32768||32768
edenai|amazon/moonshot.kimi-k2-thinking|Kimi K2 Thinking (Amazon Bedrock)|256000||256000
edenai|amazon/moonshotai.kimi-k2.5|Kimi K2.5 (Amazon Bedrock)|262144||262144
edenai|amazon/openai.gpt-oss-safeguard-20b|GPT OSS Safeguard 20B (Amazon Bedrock)|128000||128000
edenai|amazon/openai.gpt-oss-safeguard-20b@us|GPT OSS Safeguard 20B (Amazon Bedrock, US)|128000||128000
edenai|amazon/qwen.qwen3-coder-next|Qwen3 Coder Next (Amazon Bedrock)|262144||65536
edenai|amazon/zai.glm-4.7-flash|GLM-4.7-Flash (Amazon Bedrock)|203000||131072
edenai|amazon/zai.glm-4.7-flash@us|GLM-4.7-Flash (Amazon Bedrock, US)|203000||131072
edenai|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
edenai|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
edenai|anthropic/claude-fable-5-2|Claude Fable 5.2|1000000||128000
edenai|anthropic/claude-fable-latest|Claude Fable Latest (Claude Fable 5.2)|1000000||128000
edenai|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
edenai|anthropic/claude-haiku-latest|Claude Haiku Latest (Claude Haiku 5.5)|1000000||128000
edenai|anthropic/claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
edenai|anthropic/claude-opus-4-5-20251101|Claude Opus 4.5|200000||64000
edenai|anthropic/claude-opus-4-6|Claude Opus 4.6|1000000||128000
edenai|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
edenai|anthropic/claude-opus-4-8|Claude Opus 4.8|1000000||128000
edenai|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
edenai|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
edenai|anthropic/claude-opus-latest|Claude Opus Latest (Claude Opus 5.5)|1000000||128000
edenai|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
edenai|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
edenai|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
edenai|anthropic/claude-sonnet-latest|Claude Sonnet Latest (Claude Sonnet 5.5)|1000000||128000
edenai|arkanecloud/Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507 (Arkanecloud)|262000||16384
edenai|arkanecloud/deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731 (Arkanecloud)|1048576||384000
edenai|arkanecloud/deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash (Arkanecloud)|1048576||384000
edenai|arkanecloud/deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017 (Arkanecloud)|1048576||384000
edenai|arkanecloud/ministral-14b|Ministral 14B (Arkanecloud)|32768||32768
edenai|arkanecloud/nvidia/nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B (Arkanecloud)|256000||256000
edenai|arkanecloud/nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B (Arkanecloud)|512288||128000
edenai|arkanecloud/openai/gpt-oss-120b|GPT OSS 120B (Arkanecloud)|131072||131072
edenai|azure/gpt-4.1-nano|GPT-4.1 nano (Azure)|1047576||32768
edenai|azure/gpt-4.1-nano@eu|GPT-4.1 nano (Azure, EU)|1047576||32768
edenai|azure/gpt-5.1-codex|GPT-5.1 Codex (Azure)|272000||128000
edenai|azure/gpt-5.1-codex-max|GPT-5.1 Codex Max (Azure)|272000||128000
edenai|azure/gpt-5.1-codex-mini|GPT-5.1 Codex mini (Azure)|272000||128000
edenai|azure/gpt-5.2-codex|GPT-5.2 Codex (Azure)|272000||128000
edenai|cerebras/gpt-oss-120b|GPT OSS 120B (Cerebras)|131072||40960
edenai|cloudflare/@cf/aisingapore/gemma-sea-lion-v4-27b-it|Gemma-SEA-LION-v4-27B-IT (Cloudflare)|128000||128000
edenai|cloudflare/@cf/deepseek-ai/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Cloudflare)|1048576||384000
edenai|cloudflare/@cf/deepseek-ai/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813 (Cloudflare)|1048576||384000
edenai|cloudflare/@cf/deepseek-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Cloudflare)|1048576||384000
edenai|cloudflare/@cf/meta/llama-3.2-1b-instruct|Llama 3.2 1B Instruct (Cloudflare)|60000||32000
edenai|cloudflare/@cf/meta/llama-3.2-3b-instruct|Llama 3.2 3B Instruct (Cloudflare)|80000||80000
edenai|cloudflare/@cf/meta/llama-guard-3-8b|Llama-Guard-3-8B (Cloudflare)|131072||4096
edenai|cloudflare/@cf/mistralai/mistral-small-3.1-24b-instruct|Mistral Small 3.1 24B (Cloudflare)|128000||102400
edenai|cloudflare/@cf/openai/gpt-oss-120b|GPT OSS 120B (Cloudflare)|128000||16384
edenai|cloudflare/@cf/openai/gpt-oss-20b|GPT OSS 20B (Cloudflare)|128000||16384
edenai|cloudflare/@cf/qwen/qwen2.5-coder-32b-instruct|Qwen2.5-Coder-32B-Instruct (Cloudflare)|32768||8192
edenai|cloudflare/@cf/thinkingmachines/inkling-2-small|Inkling 2 Small (Cloudflare)|1048576||131072
edenai|cloudflare/@cf/zai-org/glm-4.7-flash|GLM-4.7-Flash (Cloudflare)|131072||131072
edenai|cohere/c4ai-aya-expanse-32b|Aya Expanse 32B|128000||4000
edenai|cohere/command-a-03-2025|Command A|288000||8000
edenai|cohere/command-r-08-2024|Command R|128000||4000
edenai|cohere/command-r-plus-08-2024|Command R+|128000||4000
edenai|cohere/command-r7b-12-2024|Command R7B|132000||4000
edenai|databricks/databricks-gpt-oss-120b|GPT OSS 120B (Databricks)|131072||25000
edenai|databricks/databricks-gpt-oss-120b@eu|GPT OSS 120B (Databricks, EU)|131072||25000
edenai|databricks/databricks-gpt-oss-20b|GPT OSS 20B (Databricks)|131072||25000
edenai|databricks/databricks-gpt-oss-20b@eu|GPT OSS 20B (Databricks, EU)|131072||25000
edenai|databricks/databricks-qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct (Databricks)|262144||32768
edenai|databricks/databricks-qwen3-next-80b-a3b-instruct@eu|Qwen3-Next 80B-A3B Instruct (Databricks, EU)|262144||32768
edenai|deepinfra/ByteDance/Seed-2.0-code|Seed 2.0 Code (Deep Infra)|256000||131072
edenai|deepinfra/Gryphe/MythoMax-L2-13b|MythoMax L2 13B (Deep Infra)|4096||3200
edenai|deepinfra/NousResearch/Hermes-3-Llama-3.1-405B|Hermes 3 405B Instruct (Deep Infra)|131072||16384
edenai|deepinfra/NousResearch/Hermes-3-Llama-3.1-70B|Hermes 3 70B Instruct (Deep Infra)|131072||16384
edenai|deepinfra/Qwen/Qwen2.5-7B-Instruct|Qwen2.5 7B Instruct (Deep Infra)|32768||8192
edenai|deepinfra/Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507 (Deep Infra)|262144||16384
edenai|deepinfra/Qwen/Qwen3-235B-A22B-Thinking-2507|Qwen3 235B-A22B Thinking 2507 (Deep Infra)|262144||81920
edenai|deepinfra/Qwen/Qwen3-Coder-480B-A35B-Instruct|Qwen3-Coder 480B-A35B Instruct (Deep Infra)|262144||65536
edenai|deepinfra/Qwen/Qwen3-Max|Qwen3 Max (Deep Infra)|256000||65536
edenai|deepinfra/Qwen/Qwen3-Next-80B-A3B-Instruct|Qwen3-Next 80B-A3B Instruct (Deep Infra)|262144||32768
edenai|deepinfra/Qwen/Qwen3-VL-235B-A22B-Instruct|Qwen3 VL 235B A22B Instruct (Deep Infra)|262144||32768
edenai|deepinfra/Qwen/Qwen3-VL-30B-A3B-Instruct|Qwen3 VL 30B A3B Instruct (Deep Infra)|262144||32768
edenai|deepinfra/deepseek-ai/DeepSeek-R1|DeepSeek-R1 (Deep Infra)|163840||32768
edenai|deepinfra/deepseek-ai/DeepSeek-R1-0528|DeepSeek R1 0528 (Deep Infra)|163840||32768
edenai|deepinfra/deepseek-ai/DeepSeek-V3|DeepSeek-V3 (Deep Infra)|163840||8192
edenai|deepinfra/deepseek-ai/DeepSeek-V3-0324|DeepSeek V3 0324 (Deep Infra)|163840||163840
edenai|deepinfra/deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731 (Deep Infra)|1048576||384000
edenai|deepinfra/deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813 (Deep Infra)|1048576||384000
edenai|deepinfra/deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash (Deep Infra)|1048576||384000
edenai|deepinfra/deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017 (Deep Infra)|1048576||384000
edenai|deepinfra/google/gemma-3-12b-it|Gemma 3 12B IT (Deep Infra)|131072||131072
edenai|deepinfra/google/gemma-3-27b-it|Gemma 3 27B IT (Deep Infra)|131072||131072
edenai|deepinfra/google/gemma-3-4b-it|Gemma 3 4B IT (Deep Infra)|131072||131072
edenai|deepinfra/ibm-granite/granite-4.2-8b|Granite 4.2 8B (Deep Infra)|131072||117964
edenai|deepinfra/meta-llama/Llama-3.2-11B-Vision-Instruct|Llama-3.2-11B-Vision-Instruct (Deep Infra)|131072||4096
edenai|deepinfra/meta-llama/Llama-3.2-3B-Instruct|Llama 3.2 3B Instruct (Deep Infra)|131072||131072
edenai|deepinfra/meta-llama/Llama-3.3-70B-Instruct|Llama-3.3-70B-Instruct (Deep Infra)|131072||4096
edenai|deepinfra/meta-llama/Llama-Guard-3-8B|Llama-Guard-3-8B (Deep Infra)|131072||4096
edenai|deepinfra/meta-llama/Llama-Guard-4-12B|Llama Guard 4 12B (Deep Infra)|163840||163840
edenai|deepinfra/meta-models/Muse-Glimmer-30B|Muse Glimmer 30B (Deep Infra)|131072||131072
edenai|deepinfra/microsoft/WizardLM-2-8x22B|WizardLM 2 8x22B (Deep Infra)|65536||8000
edenai|deepinfra/mistralai/Mistral-Small-24B-Instruct-2501|Mistral Small 3 (Deep Infra)|32768||16384
edenai|deepinfra/mistralai/Mixtral-8x7B-Instruct-v0.1|Mixtral 8x7B Instruct v0.1 (Deep Infra)|32768||32768
edenai|deepinfra/moonshotai/Kimi-K2-Instruct|Kimi K2 Instruct (Deep Infra)|131072||32768
edenai|deepinfra/moonshotai/Kimi-K2.5|Kimi K2.5 (Deep Infra)|262144||262144
edenai|deepinfra/nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B (Deep Infra)|262144||262144
edenai|deepinfra/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B (Deep Infra)|262144||128000
edenai|deepinfra/nvidia/Llama-3.1-Nemotron-70B-Instruct|Llama 3.1 Nemotron 70B Instruct (Deep Infra)|131072||8192
edenai|deepinfra/nvidia/Nemotron-3-Nano-30B-A3B|Nemotron 3 Nano 30B A3B (Deep Infra)|262144||262144
edenai|deepinfra/openai/gpt-oss-120b|GPT OSS 120B (Deep Infra)|131072||16384
edenai|deepinfra/openai/gpt-oss-20b|GPT OSS 20B (Deep Infra)|131072||16384
edenai|deepinfra/stepfun-ai/Step-3.5-Flash|Step 3.5 Flash (Deep Infra)|262144||256000
edenai|deepinfra/stepfun-ai/Step-3.7-Flash|Step 3.7 Flash (Deep Infra)|262144||256000
edenai|deepinfra/stepfun-ai/Step-5-Preview|Step 5 Preview (Deep Infra)|1048576||1000000
edenai|deepinfra/tencent/Hy3|Hy3 (Deep Infra)|262144||128000
edenai|deepinfra/tencent/Hy4-preview|Hy4 preview (Deep Infra)|1048576||64000
edenai|deepinfra/thinkingmachines/Inkling|Inkling (Deep Infra)|524288||524288
edenai|deepinfra/thinkingmachines/Inkling-2-Small|Inkling 2 Small (Deep Infra)|1048576||131072
edenai|deepinfra/thinkingmachines/Inkling-Small|Inkling Small (Deep Infra)|524288||524288
edenai|deepinfra/zai-org/GLM-4.7-Flash|GLM-4.7-Flash (Deep Infra)|202752||131072
edenai|deepseek/deepseek-chat|DeepSeek Chat|131072||131072
edenai|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
edenai|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1000000||384000
edenai|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
edenai|fireworks_ai/accounts/fireworks/models/ember-1|Ember-1 (Fireworks AI)|1048576||131072
edenai|fireworks_ai/accounts/fireworks/models/gpt-oss-120b|GPT OSS 120B (Fireworks AI)|131072||131072
edenai|fireworks_ai/accounts/fireworks/models/inkling|Inkling (Fireworks AI)|1048576||1048576
edenai|fireworks_ai/accounts/fireworks/models/muse-spark-open|Muse Spark Open (Fireworks AI)|1048576||131072
edenai|fireworks_ai/gpt-oss-120b|GPT OSS 120B (Fireworks AI)|131072||131072
edenai|flexai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731 (FlexAI)|1048576||384000
edenai|flexai/DeepSeek-V4-Flash-0731@eu|DeepSeek V4 Flash 0731 (FlexAI, EU)|1048576||384000
edenai|flexai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017 (FlexAI)|1048576||384000
edenai|flexai/Muse-Glimmer-30B|Muse Glimmer 30B (FlexAI)|131072||131072
edenai|flexai/gpt-oss-120b|GPT OSS 120B (FlexAI)|131072||131072
edenai|flexai/gpt-oss-20b|GPT OSS 20B (FlexAI)|131072||131072
edenai|flexai/gpt-oss-20b@eu|GPT OSS 20B (FlexAI, EU)|131072||131072
edenai|google/deep-research-max-preview-04-2026|Deep Research Max Preview|1048576||65536
edenai|google/deep-research-preview-04-2026|Gemini Deep Research Preview|1048576||65536
edenai|google/gemini-2.5-flash-image|Nano Banana|32768||32768
edenai|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
edenai|google/gemini-3-pro-image|Nano Banana Pro|65536||32768
edenai|google/gemini-3-pro-image-preview|Nano Banana Pro Preview|65536||32768
edenai|google/gemini-3.1-flash-image|Nano Banana 2|65536||32768
edenai|google/gemini-3.1-flash-image-preview|Nano Banana 2 Preview|65536||65536
edenai|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
edenai|google/gemini-3.1-flash-lite-image|Nano Banana 2 Lite|65536||4096
edenai|google/gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
edenai|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
edenai|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
edenai|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
edenai|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
edenai|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
edenai|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
edenai|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
edenai|google/gemini-4-argon|Gemini 4 Argon|1048576||65536
edenai|google/gemini-4-carbon|Gemini 4 Carbon|1048576||65536
edenai|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
edenai|google/gemini-flash-latest|Gemini Flash Latest (Gemini 3.8 Flash)|1048576||65536
edenai|google/gemini-nano-banana-2.1|Nano Banana 2.1|65536||32768
edenai|google/gemini-pro-latest|Gemini Pro Latest (Gemini 4 Argon)|1048576||65536
edenai|google/gemini-robotics-er-2-preview|Gemini Robotics-ER 2 Preview|131072||65536
edenai|greenference/gpt-oss-20b|GPT OSS 20B (Greenference)|131072||131072
edenai|greenpt/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Greenpt)|1000000||384000
edenai|greenpt/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Greenpt)|1000000||384000
edenai|greenpt/gpt-oss-120b|GPT OSS 120B (Greenpt)|128000||128000
edenai|greenpt/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct (Greenpt)|128000||4096
edenai|greenpt/qwen3-235b-a22b-instruct-2507|Qwen3 235B-A22B Instruct 2507 (Greenpt)|250000||16384
edenai|groq/meta-llama/llama-prompt-guard-2-22m|Llama Prompt Guard 2 22M (Groq)|512||512
edenai|groq/meta-llama/llama-prompt-guard-2-86m|Llama Prompt Guard 2 86M (Groq)|512||512
edenai|groq/openai/gpt-oss-120b|GPT OSS 120B (Groq)|131072||65536
edenai|groq/openai/gpt-oss-20b|GPT OSS 20B (Groq)|131072||65536
edenai|groq/openai/gpt-oss-safeguard-20b|GPT OSS Safeguard 20B (Groq)|131072||131072
edenai|infomaniak/mistralai/Ministral-3-14B-Instruct-2512|Ministral 3 14B (Infomaniak)|100000||100000
edenai|ionos/Qwen/Qwen3-Coder-Next|Qwen3 Coder Next (IONOS)|128000||65536
edenai|ionos/meta-llama/Llama-3.3-70B-Instruct|Llama-3.3-70B-Instruct (IONOS)|128000||4096
edenai|ionos/openai/gpt-oss-120b|GPT OSS 120B (IONOS)|128000||128000
edenai|meta/muse-spark-1.1|Muse Spark 1.1 (Meta)|1048576||131072
edenai|meta/muse-spark-1.2|Muse Spark 1.2 (Meta)|1048576||131072
edenai|meta/muse-spark-1.3|Muse Spark 1.3 (Meta)|1048576||131072
edenai|meta/muse-wonder-1.0|Muse Wonder (Meta)|1048576||131072
edenai|microsoft/gpt-4|GPT-4 (Microsoft)|8191||8191
edenai|microsoft/o3-mini|o3-mini (Microsoft)|200000||100000
edenai|minimax/MiniMax-M2|MiniMax-M2|204800||131072
edenai|minimax/MiniMax-M2.1|MiniMax-M2.1|204800||131072
edenai|minimax/MiniMax-M2.5|MiniMax-M2.5|204800||131072
edenai|minimax/MiniMax-M2.7|MiniMax-M2.7|204800||131072
edenai|minimax/MiniMax-M3|MiniMax-M3|524288||512000
edenai|minimax/MiniMax-M3.1-Flash|MiniMax-M3.1-Flash|1048576||512000
edenai|mistral/codestral-2508|Codestral 25.08|256000||8192
edenai|mistral/codestral-2508@eu|Codestral 25.08 (EU)|256000||8192
edenai|mistral/codestral-latest|Codestral (latest)|256000||4096
edenai|mistral/codestral-latest@eu|Codestral (latest) (EU)|256000||4096
edenai|mistral/devstral-2512|Devstral 2|262144||262144
edenai|mistral/devstral-2512@eu|Devstral 2 (EU)|262144||262144
edenai|mistral/devstral-medium-latest|Devstral 2 (latest)|262144||262144
edenai|mistral/devstral-medium-latest@eu|Devstral 2 (latest) (EU)|262144||262144
edenai|mistral/magistral-medium-latest|Magistral Medium (latest)|262144||16384
edenai|mistral/magistral-medium-latest@eu|Magistral Medium (latest) (EU)|262144||16384
edenai|mistral/ministral-14b-2512|Ministral 3 14B 2512|262144||209715
edenai|mistral/ministral-14b-2512@eu|Ministral 3 14B 2512 (EU)|262144||209715
edenai|mistral/ministral-3b-2512|Ministral 3 3B 2512|131072||104857
edenai|mistral/ministral-3b-2512@eu|Ministral 3 3B 2512 (EU)|131072||104857
edenai|mistral/ministral-8b-2512|Ministral 3 8B 2512|262144||209715
edenai|mistral/ministral-8b-2512@eu|Ministral 3 8B 2512 (EU)|262144||209715
edenai|mistral/mistral-large-2407|Mistral Large 2407|131072||104857
edenai|mistral/mistral-large-2407@eu|Mistral Large 2407 (EU)|131072||104857
edenai|mistral/mistral-large-2512|Mistral Large 3|262144||262144
edenai|mistral/mistral-large-2512@eu|Mistral Large 3 (EU)|262144||262144
edenai|mistral/mistral-large-4@eu|Mistral Large 4 (EU)|524288||262144
edenai|mistral/mistral-large-latest|Mistral Large (latest)|1048576||262144
edenai|mistral/mistral-large-latest@eu|Mistral Large (latest) (EU)|1048576||262144
edenai|mistral/mistral-medium-2505|Mistral Medium 3|131072||131072
edenai|mistral/mistral-medium-2505@eu|Mistral Medium 3 (EU)|131072||131072
edenai|mistral/mistral-medium-2604|Mistral Medium 3.5|262144||262144
edenai|mistral/mistral-medium-2604@eu|Mistral Medium 3.5 (EU)|262144||262144
edenai|mistral/mistral-medium-3|Mistral Medium 3|262144||104857
edenai|mistral/mistral-medium-3-5|Mistral Medium 3.5|262144||209715
edenai|mistral/mistral-medium-3-5@eu|Mistral Medium 3.5 (EU)|262144||209715
edenai|mistral/mistral-medium-3@eu|Mistral Medium 3 (EU)|262144||104857
edenai|mistral/mistral-medium-latest|Mistral Medium (latest)|262144||262144
edenai|mistral/mistral-medium-latest@eu|Mistral Medium (latest) (EU)|262144||262144
edenai|mistral/mistral-small-2603|Mistral Small 4|262144||256000
edenai|mistral/mistral-small-2603@eu|Mistral Small 4 (EU)|262144||256000
edenai|mistral/mistral-small-latest|Mistral Small (latest)|262144||256000
edenai|mistral/mistral-small-latest@eu|Mistral Small (latest) (EU)|262144||256000
edenai|mistral/voxtral-small-latest|Voxtral Small (latest)|32768||32000
edenai|mistral/voxtral-small-latest@eu|Voxtral Small (latest) (EU)|32768||32000
edenai|moonshot/kimi-k2.6|Kimi K2.6|262144||262144
edenai|moonshot/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
edenai|moonshot/kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed|262144||262144
edenai|moonshot/kimi-k3|Kimi K3|1048576||1048576
edenai|moonshot/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
edenai|nebius/Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507 (Nebius)|262144||16384
edenai|nebius/Qwen/Qwen3-30B-A3B-Instruct-2507|Qwen3 30B-A3B Instruct 2507 (Nebius)|262144||16384
edenai|nebius/deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813 (Nebius)|1048576||384000
edenai|nebius/deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017 (Nebius)|1048576||384000
edenai|nebius/google/gemma-3-27b-it|Gemma 3 27B IT (Nebius)|110000||110000
edenai|nebius/meta-models/muse-spark-open|Muse Spark Open (Nebius)|1048576||131072
edenai|nebius/nvidia/Nemotron-3-Ultra-550b-a55b|Nemotron 3 Ultra 550B A55B (Nebius)|1048576||128000
edenai|nebius/nvidia/nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B (Nebius)|262144||262144
edenai|nebius/openai/gpt-oss-120b|GPT OSS 120B (Nebius)|131072||8192
edenai|nebius/thinkingmachines/Inkling-2-Small|Inkling 2 Small (Nebius)|1048576||131072
edenai|openai/gpt-4.1|GPT-4.1|1047576||32768
edenai|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
edenai|openai/gpt-4o|GPT-4o|128000||16384
edenai|openai/gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000||16384
edenai|openai/gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
edenai|openai/gpt-4o-mini|GPT-4o mini|128000||16384
edenai|openai/gpt-5|GPT-5|400000|272000|128000
edenai|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
edenai|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
edenai|openai/gpt-5-pro|GPT-5 Pro|400000|272000|272000
edenai|openai/gpt-5-search-api|GPT-5 Search API|272000||100000
edenai|openai/gpt-5.1|GPT-5.1|400000|272000|128000
edenai|openai/gpt-5.2|GPT-5.2|400000|272000|128000
edenai|openai/gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
edenai|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
edenai|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
edenai|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
edenai|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
edenai|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
edenai|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
edenai|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
edenai|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
edenai|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
edenai|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
edenai|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
edenai|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
edenai|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
edenai|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
edenai|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
edenai|openai/gpt-latest|GPT Latest (GPT-6 Astra)|1050000|922000|128000
edenai|openai/gpt-mini-latest|GPT Mini Latest (GPT-5.6 Luna)|1050000|922000|128000
edenai|openai/gpt-pro-latest|GPT Pro Latest (GPT-5.6 Sol)|1050000|922000|128000
edenai|openai/o3|o3|200000||100000
edenai|openai/o3-pro|o3-pro|200000||100000
edenai|ovhcloud/gpt-oss-120b|GPT OSS 120B (OVHcloud)|131072||131072
edenai|ovhcloud/gpt-oss-20b|GPT OSS 20B (OVHcloud)|131072||131072
edenai|perplexityai/sonar|Sonar|127072||4096
edenai|perplexityai/sonar-deep-research|Sonar Deep Research|128000||32768
edenai|perplexityai/sonar-pro|Sonar Pro|200000||8192
edenai|perplexityai/sonar-reasoning-pro|Sonar Reasoning Pro|128000||4096
edenai|qwen/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Alibaba)|1000000||384000
edenai|qwen/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813 (Alibaba)|1000000||384000
edenai|qwen/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Alibaba)|1000000||384000
edenai|qwen/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Alibaba)|1000000||384000
edenai|qwen/qwen-max|Qwen Max|32768||8192
edenai|qwen/qwen-mt-plus|Qwen MT Plus|4096||4096
edenai|qwen/qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
edenai|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1000000||131072
edenai|qwen/qwen3.8-27b|Qwen3.8 27B|1000000||32768
edenai|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
edenai|qwen/qwen3.8-max|Qwen3.8 Max|1000000||131072
edenai|qwen/qwen3.8-max-0902|Qwen3.8 Max 0902|1000000||131072
edenai|qwen/qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
edenai|qwen/qwen4-max|Qwen4 Max|1000000||262144
edenai|scaleway/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Scaleway)|256000||256000
edenai|scaleway/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Scaleway)|256000||256000
edenai|scaleway/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Scaleway)|256000||256000
edenai|scaleway/gemma-3-27b-it|Gemma 3 27B IT (Scaleway)|40000||40000
edenai|scaleway/gpt-oss-120b|GPT OSS 120B (Scaleway)|128000||128000
edenai|scaleway/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct (Scaleway)|128000||4096
edenai|scaleway/qwen3-235b-a22b-instruct-2507|Qwen3 235B-A22B Instruct 2507 (Scaleway)|250000||16384
edenai|scaleway/qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct (Scaleway)|128000||65536
edenai|sference/deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731 (Sference)|1048576||384000
edenai|sference/deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017 (Sference)|1048576||384000
edenai|tencent/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813 (Tencent)|1000000||384000
edenai|tencent/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Tencent)|1000000||384000
edenai|tencent/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Tencent)|1000000||384000
edenai|tencent/hy3|Hy3 (Tencent)|256000|192000|128000
edenai|tencent/hy4|Hy4 (Tencent)|1000000||65536
edenai|tencent/hy4-preview|Hy4 preview (Tencent)|1000000||64000
edenai|tencent/step-5-preview|Step 5 Preview (Tencent)|1000000|1000000|1000000
edenai|tensorx/deepseek/deepseek-r1-0528|DeepSeek R1 0528 (TensorX)|164000||32768
edenai|tensorx/deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (TensorX)|1048576||384000
edenai|tensorx/deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813 (TensorX)|1048576||384000
edenai|tensorx/deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash (TensorX)|1048576||384000
edenai|tensorx/deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (TensorX)|1048576||384000
edenai|tensorx/moonshotai/kimi-k2.5|Kimi K2.5 (TensorX)|262144||262144
edenai|together_ai/deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813 (Together AI)|1048576||384000
edenai|together_ai/deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash (Together AI)|1048576||384000
edenai|together_ai/deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017 (Together AI)|1048576||384000
edenai|together_ai/meta-models/Muse-Glimmer-30B|Muse Glimmer 30B (Together AI)|131072||131072
edenai|together_ai/openai/gpt-oss-120b|GPT OSS 120B (Together AI)|131072||131072
edenai|together_ai/reflection/Beam-1.0-501B-A23B|Beam 1.0 501B A23B (Together AI)|1048576||131072
edenai|together_ai/thinkingmachines/Inkling|Inkling (Together AI)|524288||524288
edenai|together_ai/thinkingmachines/Inkling-2-Small|Inkling 2 Small (Together AI)|1048576||131072
edenai|tsystems/gpt-oss-120b|GPT OSS 120B (Tsystems)|131072||131072
edenai|vertex/gemini-2.5-flash-image|Nano Banana (Vertex AI)|32768||32768
edenai|vertex/gemini-3-flash-preview|Gemini 3 Flash Preview (Vertex AI)|1048576||65536
edenai|vertex/gemini-3-pro-image|Nano Banana Pro (Vertex AI)|65536||32768
edenai|vertex/gemini-3.1-flash-image|Nano Banana 2 (Vertex AI)|131072||32768
edenai|vertex/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.1-flash-lite-image|Nano Banana 2 Lite (Vertex AI)|65536||4096
edenai|vertex/gemini-3.1-flash-lite@eu|Gemini 3.1 Flash Lite (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-3.1-flash-lite@us|Gemini 3.1 Flash Lite (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.5-flash|Gemini 3.5 Flash (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.5-flash-lite@eu|Gemini 3.5 Flash Lite (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-3.5-flash-lite@us|Gemini 3.5 Flash Lite (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-3.5-flash@eu|Gemini 3.5 Flash (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-3.5-flash@us|Gemini 3.5 Flash (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-3.6-flash|Gemini 3.6 Flash (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.6-flash@eu|Gemini 3.6 Flash (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-3.6-flash@us|Gemini 3.6 Flash (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-3.7-flash|Gemini 3.7 Flash (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.7-flash@eu|Gemini 3.7 Flash (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-3.7-flash@us|Gemini 3.7 Flash (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-3.8-flash|Gemini 3.8 Flash (Vertex AI)|1048576||65536
edenai|vertex/gemini-3.8-flash@eu|Gemini 3.8 Flash (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-3.8-flash@us|Gemini 3.8 Flash (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-4-argon|Gemini 4 Argon (Vertex AI)|1048576||65536
edenai|vertex/gemini-4-argon@eu|Gemini 4 Argon (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-4-argon@us|Gemini 4 Argon (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-4-carbon|Gemini 4 Carbon (Vertex AI)|1048576||65536
edenai|vertex/gemini-4-carbon@eu|Gemini 4 Carbon (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-4-carbon@us|Gemini 4 Carbon (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-4-hydrogen|Gemini 4 Hydrogen (Vertex AI)|1048576||65536
edenai|vertex/gemini-4-hydrogen@eu|Gemini 4 Hydrogen (Vertex AI, EU)|1048576||65536
edenai|vertex/gemini-4-hydrogen@us|Gemini 4 Hydrogen (Vertex AI, US)|1048576||65536
edenai|vertex/gemini-flash-latest|Gemini Flash Latest (Gemini 3.8 Flash, Vertex AI)|1048576||65536
edenai|vertex/gemini-nano-banana-2.1|Nano Banana 2.1 (Vertex AI)|131072||32768
edenai|vertex/gemini-pro-latest|Gemini Pro Latest (Gemini 4 Argon, Vertex AI)|1048576||65536
edenai|xai/grok-4-fast-non-reasoning|X-Ai/Grok-4-Fast-Non-Reasoning|2000000||2000000
edenai|xai/grok-4.20-0309-non-reasoning|Grok 4.20 (Non-Reasoning)|1000000||30000
edenai|xai/grok-4.20-0309-reasoning|Grok 4.20 (Reasoning)|1000000||30000
edenai|xai/grok-4.3|Grok 4.3|1000000||30000
edenai|xai/grok-4.5|Grok 4.5|500000||500000
edenai|xai/grok-4.6|Grok 4.6|500000||500000
edenai|xai/grok-4.7|Grok 4.7|500000||500000
edenai|xai/grok-build-0.1|Grok Build 0.1|256000||256000
edenai|xai/grok-latest|Grok Latest (Grok 4.7)|500000||500000
edenai|zai/glm-4.6|GLM-4.6|202752||131072
edenai|zai/glm-4.6v|GLM-4.6V|131072||32768
edenai|zai/glm-4.7|GLM-4.7|202752||131072
edenai|zai/glm-5|GLM-5|202752||131072
edenai|zai/glm-5-turbo|GLM-5-Turbo|202752||131072
edenai|zai/glm-5.1|GLM-5.1|202752||131072
edenai|zai/glm-5.2|GLM-5.2|1048576||131072
edenai|zai/glm-5.3|GLM-5.3|1048576||131072
edenai|zai/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
edenai|zai/glm-5v-turbo|GLM-5V-Turbo|202752||131072
empiriolabs|deepseek-v4-1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||393216
empiriolabs|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||393216
empiriolabs|deepseek-v4-pro|DeepSeek V4 Pro|1000000||393216
empiriolabs|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||393216
empiriolabs|fugu-max|Fugu Max|1000000||131072
empiriolabs|fugu-ultra-v1-0|Fugu Ultra v1.0|1000000||131072
empiriolabs|fugu-ultra-v1-1|Fugu Ultra v1.1|1000000||131072
empiriolabs|fugu-ultra-v2-0|Fugu Ultra v2.0|1000000||131072
empiriolabs|gemma-3-27b|Gemma 3 27B|131072||16384
empiriolabs|gemma-4-26b-a4b|Gemma 4 26B-A4B|262144||32768
empiriolabs|glm-4-5-flash|GLM 4.5 Flash|131072||98304
empiriolabs|glm-4-6v-flash|GLM 4.6V Flash|131072||32768
empiriolabs|glm-4-7-flash|GLM 4.7 Flash|202752||131072
empiriolabs|glm-4-7-flashx|GLM 4.7 FlashX|202752||131072
empiriolabs|glm-5-1|GLM 5.1|202745||128000
empiriolabs|glm-5-2|GLM 5.2|1048576||131072
empiriolabs|glm-5-3|GLM 5.3|1048576||131072
empiriolabs|glm-5-3-flash|GLM 5.3 Flash|1048576||131072
empiriolabs|kimi-k2-6|Kimi K2.6|262144||16000
empiriolabs|kimi-k2-7-code|Kimi K2.7 Code|262144||131072
empiriolabs|kimi-k2-7-code-highspeed|Kimi K2.7 Code Highspeed|262144||131072
empiriolabs|kimi-k3|Kimi K3|1048576||131072
empiriolabs|kimi-k3-1-pro|Kimi K3.1 Pro|1048576||131072
empiriolabs|mimo-v2-6-flash|MiMo V2.6 Flash|1048576||131072
empiriolabs|mimo-v2-6-pro|MiMo V2.6 Pro|1048576||131072
empiriolabs|mimo-v2-6-pro-ultraspeed|MiMo V2.6 Pro UltraSpeed|1048576||131072
empiriolabs|minimax-m2-7|MiniMax M2.7|204800||131072
empiriolabs|minimax-m2-7-highspeed|MiniMax M2.7 Highspeed|204800||131072
empiriolabs|minimax-m3|MiniMax M3|1048576||524288
empiriolabs|minimax-m3-1-flash|MiniMax M3.1 Flash|1048576||524288
empiriolabs|mistral-small-4|Mistral Small 4|262144||65536
empiriolabs|muse-glimmer-30b|Muse Glimmer 30B|131072||32768
empiriolabs|muse-spark-1-1|Muse Spark 1.1|1048576||131072
empiriolabs|muse-spark-1-2|Muse Spark 1.2|1048576||131072
empiriolabs|muse-spark-1-3|Muse Spark 1.3|1048576||131072
empiriolabs|qwen3-5-122b-a10b|Qwen3.5 122B-A10B|258048||64000
empiriolabs|qwen3-5-27b|Qwen3.5 27B|258048||64000
empiriolabs|qwen3-5-35b-a3b|Qwen3.5 35B-A3B|258048||64000
empiriolabs|qwen3-5-397b-a17b|Qwen3.5 397B-A17B|258048||64000
empiriolabs|qwen3-5-4b|Qwen3.5 4B|262144||32768
empiriolabs|qwen3-5-9b|Qwen3.5 9B|262144||32768
empiriolabs|qwen3-5-flash|Qwen3.5 Flash|995904||32768
empiriolabs|qwen3-5-plus|Qwen3.5 Plus|983616||65536
empiriolabs|qwen3-6-27b|Qwen3.6 27B|229376||64000
empiriolabs|qwen3-6-35b-a3b|Qwen3.6 35B A3B|131072||16384
empiriolabs|qwen3-6-flash|Qwen3.6 Flash|983616||65536
empiriolabs|qwen3-6-plus|Qwen3.6 Plus|983616||65536
empiriolabs|qwen3-7-flash|Qwen3.7 Flash|983616||65536
empiriolabs|qwen3-7-max|Qwen3.7 Max|983616||65536
empiriolabs|qwen3-7-plus|Qwen3.7 Plus|983616||65536
empiriolabs|qwen3-8-27b|Qwen3.8 27B|262144||32768
empiriolabs|qwen3-8-flash|Qwen3.8 Flash|983616||131072
empiriolabs|qwen3-8-max|Qwen3.8 Max|983616||131072
empiriolabs|qwen3-8-max-0902|Qwen3.8 Max 0902|983616||131072
empiriolabs|qwen3-8-omni-flash|Qwen3.8 Omni Flash|1006592||131072
empiriolabs|qwen4-max|Qwen4 Max|983616||262144
empiriolabs|seed-2-0-code|Seed 2.0 Code|229096||128000
empiriolabs|seed-2-0-lite|Seed 2.0 Lite|229096||128000
empiriolabs|seed-2-0-mini|Seed 2.0 Mini|229156||128000
empiriolabs|seed-2-0-pro|Seed 2.0 Pro|229096||128000
empiriolabs|seed-2-1-turbo|Seed 2.1 Turbo|229093||65536
empiriolabs|step-3-5-flash|Step 3.5 Flash|262144|256000|131072
empiriolabs|step-3-5-flash-2603|Step 3.5 Flash 2603|262144|256000|131072
empiriolabs|step-3-7-flash|Step 3.7 Flash|262144|256000|131072
empiriolabs|step-5-preview|Step 5 Preview|1024000||131072
engy|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576|920576|128000
engy|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576|983040|65536
engy|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576|983040|65536
engy|glm-5.2|GLM-5.2|262144|229376|32768
engy|glm-5.3|GLM-5.3|327680|294912|32768
engy|glm-5.3-flash|GLM-5.3-Flash|327680|294912|32768
engy|kimi-k3|Kimi K3|1113088|1047552|65536
engy|kimi-k3.1-pro|Kimi K3.1 Pro|1113088|1047552|65536
engy|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|208192|200000|8192
engy|qwen3.8-27b|Qwen3.8 27B|1001536|936000|65536
entrim|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||65536
entrim|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
entrim|zai-org/GLM-5.3|GLM-5.3|1000000||131072
entrim|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1000000||131072
evroc|KBLab/kb-whisper-large|KB Whisper|448||448
evroc|Qwen/Qwen3-Embedding-8B|Qwen3 Embedding 8B|40960||4096
evroc|Qwen/Qwen3-Reranker-4B|Qwen3 Reranker 4B|32000||4096
evroc|Qwen/Qwen3.6-35B-A3B|Qwen3.6 35B-A3B|262144||65536
evroc|Qwen/Qwen3.8-27B|Qwen3.8-27B|262144||262144
evroc|evroc/roc|roc|262144||262144
evroc|google/gemma-4-26B-A4B-it|Gemma 4 26B A4B IT|262144||32768
evroc|intfloat/multilingual-e5-large-instruct|E5 Multi-Lingual Large Embeddings 0.6B|512||512
evroc|mistralai/Mistral-Medium-3.5-128B|Mistral Medium 3.5|262144||262144
evroc|mistralai/Voxtral-Small-24B-2507|Voxtral Small 24B|32000||32000
evroc|moonshotai/Kimi-K2.6|Kimi K2.6|262144||262144
evroc|nvidia/Llama-3.3-70B-Instruct-FP8|Llama-3.3-70B-Instruct|128000||4096
evroc|openai/gpt-oss-120b|GPT OSS 120B|65536||65536
evroc|openai/whisper-large-v3|Whisper 3 Large|448||448
evroc|openai/whisper-large-v3-turbo|Whisper Large v3 Turbo|448||448
evroc|zai-org/GLM-5.2|GLM-5.2|524288||131072
ezkielyna|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
ezkielyna|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
ezkielyna|glm-5.3|GLM-5.3|1000000||131072
ezkielyna|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
ezkielyna|step-5-preview|Step 5 Preview|1000000|1000000|1000000
fastrouter|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
fastrouter|anthropic/claude-opus-4.1|Claude Opus 4.1|200000||32000
fastrouter|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
fastrouter|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
fastrouter|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
fastrouter|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||64000
fastrouter|bytedance/seedance-2|Seedance 2|4096||
fastrouter|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
fastrouter|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
fastrouter|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
fastrouter|google/gemini-3-pro-image-preview|Nano Banana Pro Preview|65536||32768
fastrouter|google/gemini-3.1-flash-image-preview|Nano Banana 2 Preview|65536||65536
fastrouter|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
fastrouter|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
fastrouter|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
fastrouter|google/veo3.1|Veo 3.1|400000||
fastrouter|google/veo3.1-fast|Veo 3.1 Fast|400000||
fastrouter|google/veo3.1-lite|Veo 3.1 Lite|400000||
fastrouter|leonardo-ai/lucid-origin|Lucid Origin|4096||
fastrouter|leonardo-ai/lucid-realism|Lucid Realism|4096||
fastrouter|minimax/minimax-m2.7|MiniMax-M2.7|204800||131072
fastrouter|minimax/minimax-m2.7-highspeed|MiniMax-M2.7-highspeed|204800||131072
fastrouter|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
fastrouter|openai/gpt-4.1|GPT-4.1|1047576||32768
fastrouter|openai/gpt-5|GPT-5|400000|272000|128000
fastrouter|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
fastrouter|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
fastrouter|openai/gpt-5.2|GPT-5.2|400000|272000|128000
fastrouter|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
fastrouter|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
fastrouter|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
fastrouter|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
fastrouter|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
fastrouter|openai/gpt-6-luna|GPT-6 Luna|400000||128000
fastrouter|openai/gpt-6-sol|GPT-6 Sol|400000||128000
fastrouter|openai/gpt-image-2|GPT Image 2|128000||
fastrouter|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
fastrouter|openai/gpt-oss-20b|GPT OSS 20B|131072||131072
fastrouter|sarvam/sarvam-105b|Sarvam 105B|131072||131072
fastrouter|wanx/wan-v2-6|Wan 2.6|400000||
fastrouter|x-ai/grok-4|Grok 4|256000||64000
fastrouter|x-ai/grok-4.3|Grok 4.3|1000000||30000
fastrouter|x-ai/grok-4.6|Grok 4.6|500000||500000
fastrouter|x-ai/grok-4.7|Grok 4.7|500000||500000
fastrouter|x-ai/grok-build-0.1|Grok Build 0.1|256000||256000
fastrouter|z-ai/glm-5|GLM-5|204800||131072
fastrouter|z-ai/glm-5.1|GLM-5.1|200000||131072
fastrouter|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
fiftyx|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
fireworks-ai|accounts/fireworks/models/deepseek-v4p1-flash|DeepSeek V4.1 Flash|1000000||384000
fireworks-ai|accounts/fireworks/models/deepseek-v4p1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
fireworks-ai|accounts/fireworks/models/deepseek-v4p1-flash-1017-priority|DeepSeek V4.1 Flash 1017 Priority|1000000||384000
fireworks-ai|accounts/fireworks/models/deepseek-v4p1-flash-priority|DeepSeek V4.1 Flash Priority|1000000||384000
fireworks-ai|accounts/fireworks/models/ember-1|Ember-1|1048576||131072
fireworks-ai|accounts/fireworks/models/glm-5p3|GLM 5.3|1048573||262144
fireworks-ai|accounts/fireworks/models/glm-5p3-flash|GLM 5.3 Flash|1048573||131072
fireworks-ai|accounts/fireworks/models/glm-5p3-flash-priority|GLM 5.3 Flash Priority|1048573||131072
fireworks-ai|accounts/fireworks/models/glm-5p3-priority|GLM 5.3 Priority|1048573||262144
fireworks-ai|accounts/fireworks/models/kimi-k3|Kimi K3|1048576||1048576
fireworks-ai|accounts/fireworks/models/kimi-k3-priority|Kimi K3 Priority|1048576||1048576
fireworks-ai|accounts/fireworks/models/kimi-k3p1-pro|Kimi K3.1 Pro|1048576||1048576
fireworks-ai|accounts/fireworks/models/kimi-k3p1-pro-priority|Kimi K3.1 Pro Priority|1048576||1048576
fireworks-ai|accounts/fireworks/models/minimax-m3|MiniMax-M3|512000||512000
fireworks-ai|accounts/fireworks/models/minimax-m3-priority|MiniMax-M3 Priority|512000||512000
fireworks-ai|accounts/fireworks/models/minimax-m3p1-flash|MiniMax-M3.1-Flash|1000000||512000
fireworks-ai|accounts/fireworks/models/minimax-m3p1-flash-priority|MiniMax-M3.1-Flash Priority|1000000||512000
fireworks-ai|accounts/fireworks/models/muse-spark-open|Muse Spark Open|1048576||131072
fireworks-ai|accounts/fireworks/models/muse-spark-open-priority|Muse Spark Open Priority|1048576||131072
fireworks-ai|accounts/fireworks/models/qwen3p8-2p4t-a95b|Qwen3.8 2.4T A95B|262144||131072
fireworks-ai|accounts/fireworks/models/qwen3p8-max|Qwen3.8 Max|262144||131072
fireworks-ai|accounts/fireworks/models/qwen3p8-max-priority|Qwen3.8 Max Priority|262144||131072
fireworks-ai|accounts/fireworks/routers/deepseek-flash-latest|DeepSeek Flash Latest|1000000||384000
fireworks-ai|accounts/fireworks/routers/deepseek-flash-latest-priority|DeepSeek Flash Latest Priority|1000000||384000
fireworks-ai|accounts/fireworks/routers/deepseek-v4p1-flash-1017-spot|DeepSeek V4.1 Flash 1017 Spot|1000000||384000
fireworks-ai|accounts/fireworks/routers/deepseek-v4p1-flash-1017-ultrafast|DeepSeek V4.1 Flash 1017 Ultra-fast|1000000||384000
fireworks-ai|accounts/fireworks/routers/deepseek-v4p1-flash-spot|DeepSeek V4.1 Flash Spot|1000000||384000
fireworks-ai|accounts/fireworks/routers/glm-5p3-fast|GLM 5.3 Fast|1048572||262144
fireworks-ai|accounts/fireworks/routers/glm-5p3-spot|GLM 5.3 Spot|1048573||262144
fireworks-ai|accounts/fireworks/routers/glm-fast-latest|GLM 5.3 Fast (Latest)|1048572||262144
fireworks-ai|accounts/fireworks/routers/glm-flash-latest|GLM Flash Latest (GLM 5.3 Flash)|1048573||131072
fireworks-ai|accounts/fireworks/routers/glm-flash-latest-priority|GLM Flash Latest (GLM 5.3 Flash) Priority|1048573||131072
fireworks-ai|accounts/fireworks/routers/glm-latest|GLM Latest|1048573||262144
fireworks-ai|accounts/fireworks/routers/glm-latest-priority|GLM Latest Priority|1048573||262144
fireworks-ai|accounts/fireworks/routers/kimi-fast-latest|Kimi Fast Latest|1048576||1048576
fireworks-ai|accounts/fireworks/routers/kimi-k3-fast|Kimi K3 Fast|1048576||1048576
fireworks-ai|accounts/fireworks/routers/kimi-k3-spot|Kimi K3 Spot|1048576||1048576
fireworks-ai|accounts/fireworks/routers/kimi-latest|Kimi Latest|1048576||1048576
fireworks-ai|accounts/fireworks/routers/kimi-latest-priority|Kimi Latest Priority|1048576||1048576
fireworks-ai|accounts/fireworks/routers/minimax-latest|MiniMax Latest|512000||512000
fireworks-ai|accounts/fireworks/routers/minimax-latest-priority|MiniMax Latest Priority|512000||512000
fireworks-ai|accounts/fireworks/routers/qwen-max-latest|Qwen Max Latest (Qwen3.8 Max)|262144||131072
fireworks-ai|accounts/fireworks/routers/qwen-max-latest-priority|Qwen Max Latest (Qwen3.8 Max) Priority|262144||131072
fortytwo|qwen/qwen3.8-27b|Qwen3.8 27B|262144||235929
freemodel|claude-fable-5|Claude Fable 5|1000000||128000
freemodel|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
freemodel|claude-opus-4-6|Claude Opus 4.6|1000000||128000
freemodel|claude-opus-4-7|Claude Opus 4.7|1000000||128000
freemodel|claude-opus-4-8|Claude Opus 4.8|1000000||128000
freemodel|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
freemodel|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
freemodel|gpt-5.4|GPT-5.4|1050000|922000|128000
freemodel|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
freemodel|gpt-5.5|GPT-5.5|1050000|922000|128000
frequency|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|32768||8192
friendli|google/gemma-4-31B-it|Gemma 4 31B IT|262144||32768
friendli|zai-org/GLM-5.1|GLM-5.1|202752||131072
friendli|zai-org/GLM-5.2|GLM-5.2|1048576||131072
friendli|zai-org/GLM-5.3|GLM-5.3|1048576||131072
friendli|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||131072
frogbot|claude-fable-5|Claude Fable 5|1000000||128000
frogbot|claude-fable-5-1|Claude Fable 5.1|1000000||128000
frogbot|claude-haiku-4-5|Claude Haiku 4.5|200000||64000
frogbot|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
frogbot|claude-opus-4-6|Claude Opus 4.6|200000||128000
frogbot|claude-opus-4-7|Claude Opus 4.7|200000||128000
frogbot|claude-opus-4-8|Claude Opus 4.8|1000000||128000
frogbot|claude-opus-5|Claude Opus 5|1000000||128000
frogbot|claude-opus-5-5|Claude Opus 5.5|1000000||128000
frogbot|claude-sonnet-4-6|Claude Sonnet 4.6|200000||64000
frogbot|claude-sonnet-5|Claude Sonnet 5|1000000||128000
frogbot|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
frogbot|deepseek-v4-1-flash|DeepSeek V4.1 Flash|1000000||384000
frogbot|deepseek-v4-pro|DeepSeek v4 Pro|128000||8192
frogbot|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
frogbot|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
frogbot|gemini-3-1-pro-preview|Gemini 3.1 Pro Preview|1000000||64000
frogbot|gemini-3-5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
frogbot|gemini-3-6-flash|Gemini 3.6 Flash|1048576||65536
frogbot|gemini-3-8-flash|Gemini 3.8 Flash|1048576||65536
frogbot|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
frogbot|gemini-4-argon|Gemini 4 Argon|1048576||65536
frogbot|gpt-4o|GPT-4o|128000||16384
frogbot|gpt-5-3-codex|GPT-5.3 Codex|400000|272000|128000
frogbot|gpt-5-4-mini|GPT-5.4 Mini|400000|272000|128000
frogbot|gpt-5-4-nano|GPT-5.4 Nano|400000|272000|128000
frogbot|gpt-5-5|GPT-5.5|272000||128000
frogbot|gpt-5-6-luna|GPT-5.6 Luna|1050000|922000|128000
frogbot|gpt-5-6-sol|GPT-5.6 Sol|1050000|922000|128000
frogbot|gpt-5-6-terra|GPT-5.6 Terra|1050000|922000|128000
frogbot|gpt-6-1-sol|GPT-6.1 Sol|1050000|922000|128000
frogbot|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
frogbot|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
frogbot|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
frogbot|gpt-oss-120b|GPT OSS 120B|131072||131072
frogbot|gpt-oss-20b|GPT OSS 20B|131072||131072
frogbot|grok-4-1-fast-non-reasoning|Grok 4.1 Fast (Non-Reasoning)|2000000||128000
frogbot|grok-4-1-fast-reasoning|Grok 4.1 Fast (Reasoning)|2000000||128000
frogbot|grok-4-3|Grok 4.3|1000000||128000
frogbot|grok-4-5|Grok 4.5|500000||128000
frogbot|grok-code-fast-1|Grok 4.1 Fast (Reasoning)|256000||128000
frogbot|kimi-k2-6|Kimi-K2.6|256000||128000
frogbot|kimi-k2.5|Kimi-K2.5|256000||128000
frogbot|kimi-k3|Kimi K3|1040000||1040000
frogbot|minimax-m2-5|MiniMax-M2.5|192000||8192
frogbot|minimax-m2-7|MiniMax-M2.7|192000||8192
frogbot|minimax-m3|MiniMax M3|512000||131072
frogbot|qwen-3-6-plus|Qwen 3.6 Plus|1000000||64000
frogbot|zai-glm-5-1|Z.AI GLM-5.1|198000||8192
frogbot|zai-glm-5-3|GLM 5.3|1040000||131072
frogbot|zai-glm-5-3-flash|GLM 5.3 Flash|1040000||131072
gisoo|alibaba/glm-5.3|GLM-5.3|1000000||131072
gisoo|claude-fable-5-1|Claude Fable 5.1|1000000||128000
gisoo|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
gisoo|claude-opus-5-5|Claude Opus 5.5|1000000||128000
gisoo|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
gisoo|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
gisoo|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
gisoo|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
gisoo|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
gisoo|gemini-4-argon|Gemini 4 Argon|1048576||65536
gisoo|gpt-4.1|GPT-4.1|1047576||32768
gisoo|gpt-5-mini|GPT-5 Mini|400000|272000|128000
gisoo|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
gisoo|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
gisoo|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
gisoo|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
github-copilot|claude-fable-5|Claude Fable 5|1000000||128000
github-copilot|claude-fable-5.1|Claude Fable 5.1|1000000||128000
github-copilot|claude-fable-5.2|Claude Fable 5.2|1000000||128000
github-copilot|claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000|136000|64000
github-copilot|claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
github-copilot|claude-opus-4.7|Claude Opus 4.7|200000|168000|32000
github-copilot|claude-opus-4.7-fast|Claude Opus 4.7 Fast|200000|168000|32000
github-copilot|claude-opus-4.8|Claude Opus 4.8|200000|168000|64000
github-copilot|claude-opus-4.8-fast|Claude Opus 4.8 Fast|200000|168000|64000
github-copilot|claude-opus-5|Claude Opus 5|1000000|936000|64000
github-copilot|claude-opus-5.5|Claude Opus 5.5|1000000||128000
github-copilot|claude-sonnet-4.6|Claude Sonnet 4.6|200000|168000|32000
github-copilot|claude-sonnet-5|Claude Sonnet 5|1000000||128000
github-copilot|claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
github-copilot|gemini-3.5-flash|Gemini 3.5 Flash|200000|128000|64000
github-copilot|gemini-3.6-flash|Gemini 3.6 Flash|1000000|936000|64000
github-copilot|gemini-3.7-flash|Gemini 3.7 Flash|1000000|936000|64000
github-copilot|gemini-3.8-flash|Gemini 3.8 Flash|1000000|936000|64000
github-copilot|gemini-4-argon|Gemini 4 Argon|1048576||65536
github-copilot|gemini-4-carbon|Gemini 4 Carbon|1048576||65536
github-copilot|gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
github-copilot|gpt-5-mini|GPT-5 Mini|264000|128000|64000
github-copilot|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
github-copilot|gpt-5.4|GPT-5.4|1050000|922000|128000
github-copilot|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
github-copilot|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
github-copilot|gpt-5.5|GPT-5.5|1050000|922000|128000
github-copilot|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
github-copilot|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
github-copilot|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
github-copilot|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
github-copilot|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
github-copilot|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
github-copilot|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
github-copilot|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
github-copilot|grok-4.5|Grok 4.5|500000|372000|128000
github-copilot|grok-4.6|Grok 4.6|500000|372000|128000
github-copilot|grok-4.7|Grok 4.7|500000|372000|128000
github-copilot|kimi-k2.7-code|Kimi K2.7 Code|256000|224000|32000
github-copilot|kimi-k3|Kimi K3|1048576||1048576
github-copilot|mai-code-1.1-flash|MAI-Code-1.1-Flash|256000|128000|128000
gitlab|duo-chat-fable-5|Agentic Chat (Claude Fable 5)|1000000||128000
gitlab|duo-chat-fable-5-1|Agentic Chat (Claude Fable 5.1)|1000000||128000
gitlab|duo-chat-gpt-5-1|Agentic Chat (GPT-5.1)|400000|272000|128000
gitlab|duo-chat-gpt-5-2|Agentic Chat (GPT-5.2)|400000|272000|128000
gitlab|duo-chat-gpt-5-2-codex|Agentic Chat (GPT-5.2 Codex)|400000|272000|128000
gitlab|duo-chat-gpt-5-3-codex|Agentic Chat (GPT-5.3 Codex)|400000|272000|128000
gitlab|duo-chat-gpt-5-4|Agentic Chat (GPT-5.4)|1050000|922000|128000
gitlab|duo-chat-gpt-5-4-mini|Agentic Chat (GPT-5.4 Mini)|400000|272000|128000
gitlab|duo-chat-gpt-5-4-nano|Agentic Chat (GPT-5.4 Nano)|400000|272000|128000
gitlab|duo-chat-gpt-5-5|Agentic Chat (GPT-5.5)|1050000|922000|128000
gitlab|duo-chat-gpt-5-6-luna|Agentic Chat (GPT-5.6 Luna)|1050000|922000|128000
gitlab|duo-chat-gpt-5-6-sol|Agentic Chat (GPT-5.6 Sol)|1050000|922000|128000
gitlab|duo-chat-gpt-5-6-terra|Agentic Chat (GPT-5.6 Terra)|1050000|922000|128000
gitlab|duo-chat-gpt-5-codex|Agentic Chat (GPT-5 Codex)|400000|272000|128000
gitlab|duo-chat-gpt-5-mini|Agentic Chat (GPT-5 Mini)|400000|272000|128000
gitlab|duo-chat-gpt-6-1-sol|Agentic Chat (GPT-6.1 Sol)|1050000|922000|128000
gitlab|duo-chat-gpt-6-astra|Agentic Chat (GPT-6 Astra)|1050000|922000|128000
gitlab|duo-chat-gpt-6-luna|Agentic Chat (GPT-6 Luna)|1050000|922000|128000
gitlab|duo-chat-gpt-6-sol|Agentic Chat (GPT-6 Sol)|1050000|922000|128000
gitlab|duo-chat-haiku-4-5|Agentic Chat (Claude Haiku 4.5)|200000||64000
gitlab|duo-chat-haiku-5-5|Agentic Chat (Claude Haiku 5.5)|1000000||128000
gitlab|duo-chat-opus-4-5|Agentic Chat (Claude Opus 4.5)|200000||64000
gitlab|duo-chat-opus-4-6|Agentic Chat (Claude Opus 4.6)|1000000||128000
gitlab|duo-chat-opus-4-7|Agentic Chat (Claude Opus 4.7)|1000000||128000
gitlab|duo-chat-opus-4-8|Agentic Chat (Claude Opus 4.8)|1000000||128000
gitlab|duo-chat-opus-5|Agentic Chat (Claude Opus 5)|1000000||128000
gitlab|duo-chat-opus-5-5|Agentic Chat (Claude Opus 5.5)|1000000||128000
gitlab|duo-chat-sonnet-4-5|Agentic Chat (Claude Sonnet 4.5)|200000||64000
gitlab|duo-chat-sonnet-4-6|Agentic Chat (Claude Sonnet 4.6)|1000000||64000
gitlab|duo-chat-sonnet-5|Agentic Chat (Claude Sonnet 5)|1000000||64000
gitlab|duo-chat-sonnet-5-5|Agentic Chat (Claude Sonnet 5.5)|1000000||64000
gmicloud|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|196608||131072
gmicloud|MiniMaxAI/MiniMax-M3|MiniMax-M3|1048576||512000
gmicloud|Qwen/Qwen3.7-Max|Qwen3.7 Max|1000000||131072
gmicloud|Qwen/Qwen3.8-Flash|Qwen3.8 Flash|1048575||131072
gmicloud|Qwen/Qwen3.8-Max|Qwen3.8 Max|262144||131072
gmicloud|anthropic/claude-opus-4.6|Claude Opus 4.6|409600||128000
gmicloud|anthropic/claude-opus-4.7|Claude Opus 4.7|409600||128000
gmicloud|anthropic/claude-opus-4.7-fast|Claude Opus 4.7 Fast|409600||128000
gmicloud|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
gmicloud|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|409600||64000
gmicloud|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1048575||384000
gmicloud|deepseek-ai/DeepSeek-V4-Pro|DeepSeek V4 Pro|1048576||384000
gmicloud|moonshotai/Kimi-K2.6|Kimi K2.6|65536||65536
gmicloud|moonshotai/kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed|262144||262144
gmicloud|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
gmicloud|zai-org/GLM-5-FP8|GLM-5|202752||131072
gmicloud|zai-org/GLM-5.1-FP8|GLM-5.1|202752||131072
gmicloud|zai-org/GLM-5.2-FP8|GLM-5.2|1000000||131072
google|deep-research-max-preview-04-2026|Deep Research Max Preview (Apr-21-2026)|1048576||65536
google|deep-research-preview-04-2026|Deep Research Preview (Apr-21-2026)|1048576||65536
google|gemini-2.5-computer-use-preview-10-2025|Gemini 2.5 Computer Use Preview 10-2025|128000||64000
google|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
google|gemini-2.5-flash-image|Nano Banana|32768||32768
google|gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
google|gemini-2.5-flash-preview-tts|Gemini 2.5 Flash Preview TTS|8192||16384
google|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
google|gemini-2.5-pro-preview-tts|Gemini 2.5 Pro Preview TTS|8192||16384
google|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
google|gemini-3-pro-image|Nano Banana Pro|65536||32768
google|gemini-3.1-flash-image|Nano Banana 2|131072||32768
google|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
google|gemini-3.1-flash-lite-image|Nano Banana 2 Lite|65536||4096
google|gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
google|gemini-3.1-flash-live-preview|Gemini 3.1 Flash Live Preview|131072||65536
google|gemini-3.1-flash-tts-preview|Gemini 3.1 Flash TTS Preview|8192||16384
google|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
google|gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
google|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
google|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
google|gemini-3.5-live-translate-preview|Gemini 3.5 Live Translate Preview|16384||16384
google|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
google|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
google|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
google|gemini-4-argon|Gemini 4 Argon|1048576||32768
google|gemini-4-carbon|Gemini 4 Carbon|1048576||32768
google|gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
google|gemini-embedding-001|Gemini Embedding 001|2048||1
google|gemini-embedding-2|Gemini Embedding 2|8192||1
google|gemini-flash-latest|Gemini Flash Latest|1048576||65536
google|gemini-flash-lite-latest|Gemini Flash-Lite Latest|1048576||65536
google|gemini-omni-flash-preview|Gemini Omni Flash Preview|131072||65536
google|gemini-pro-latest|Gemini Pro Latest|1048576||65536
google|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||32768
google|gemma-4-31b-it|Gemma 4 31B IT|262144||32768
google|lyria-3-clip-preview|Lyria 3 Clip Preview|1048576||65536
google|lyria-3-pro-preview|Lyria 3 Pro Preview|1048576||65536
google-vertex|claude-fable-5-1@default|Claude Fable 5.1|1000000||128000
google-vertex|claude-fable-5-2@default|Claude Fable 5.2|1000000||128000
google-vertex|claude-fable-5-2@default-fast|Claude Fable 5.2 Fast|1000000||128000
google-vertex|claude-fable-5@default|Claude Fable 5|1000000||128000
google-vertex|claude-haiku-4-5@20251001|Claude Haiku 4.5|200000||64000
google-vertex|claude-haiku-5-5@default|Claude Haiku 5.5|1000000||128000
google-vertex|claude-opus-4-1@20250805|Claude Opus 4.1|200000||32000
google-vertex|claude-opus-4-5@20251101|Claude Opus 4.5|200000||64000
google-vertex|claude-opus-4-6@default|Claude Opus 4.6|1000000||128000
google-vertex|claude-opus-4-7@default|Claude Opus 4.7|1000000||128000
google-vertex|claude-opus-4-8@default|Claude Opus 4.8|1000000||128000
google-vertex|claude-opus-4@20250514|Claude Opus 4|200000||32000
google-vertex|claude-opus-5-5@default|Claude Opus 5.5|1000000||128000
google-vertex|claude-opus-5@default|Claude Opus 5|1000000||128000
google-vertex|claude-sonnet-4-5@20250929|Claude Sonnet 4.5|200000||64000
google-vertex|claude-sonnet-4-6@default|Claude Sonnet 4.6|1000000||128000
google-vertex|claude-sonnet-4@20250514|Claude Sonnet 4|200000||64000
google-vertex|claude-sonnet-5-5@default|Claude Sonnet 5.5|1000000||128000
google-vertex|claude-sonnet-5@default|Claude Sonnet 5|1000000||128000
google-vertex|codestral-2|Codestral 2|128000||8192
google-vertex|deepseek-ai/deepseek-v3.1-maas|DeepSeek V3.1|163840||32768
google-vertex|deepseek-ai/deepseek-v3.2-maas|DeepSeek V3.2|163840||65536
google-vertex|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
google-vertex|gemini-2.5-flash-image|Nano Banana|32768||32768
google-vertex|gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
google-vertex|gemini-2.5-flash-tts|Gemini 2.5 Flash TTS|32768|8192|16384
google-vertex|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
google-vertex|gemini-2.5-pro-tts|Gemini 2.5 Pro TTS|32768|8192|16384
google-vertex|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
google-vertex|gemini-3-pro-image|Nano Banana Pro|65536||32768
google-vertex|gemini-3.1-flash-image|Nano Banana 2|131072||32768
google-vertex|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
google-vertex|gemini-3.1-flash-lite-image|Nano Banana 2 Lite|65536||4096
google-vertex|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
google-vertex|gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
google-vertex|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
google-vertex|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
google-vertex|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
google-vertex|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
google-vertex|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
google-vertex|gemini-4-argon|Gemini 4 Argon|1048576||65536
google-vertex|gemini-4-carbon|Gemini 4 Carbon|1048576||65536
google-vertex|gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
google-vertex|gemini-embedding-001|Gemini Embedding 001|2048||1
google-vertex|gemini-nano-banana-2.1|Nano Banana 2.1|131072||32768
google-vertex|google/gemma-4-26b-a4b-it-maas|Gemma 4 26B A4B IT|262144||128000
google-vertex|meta/llama-3.3-70b-instruct-maas|Llama 3.3 70B Instruct|128000||8192
google-vertex|meta/llama-4-maverick-17b-128e-instruct-maas|Llama 4 Maverick 17B 128E Instruct|524288||8192
google-vertex|meta/llama-4-scout-17b-16e-instruct-maas|Llama 4 Scout 17B Instruct|1310720||8192
google-vertex|mistral-medium-3|Mistral Medium 3|131072||131072
google-vertex|mistral-small-2503|Mistral Small 3.1 24B|128000||16384
google-vertex|moonshotai/kimi-k2-thinking-maas|Kimi K2 Thinking|262144||262144
google-vertex|openai/gpt-oss-120b-maas|GPT OSS 120B|131072||131072
google-vertex|openai/gpt-oss-20b-maas|GPT OSS 20B|131072||32768
google-vertex|qwen/qwen3-235b-a22b-instruct-2507-maas|Qwen3 235B A22B Instruct|262144||16384
google-vertex|xai/grok-4.1-fast-non-reasoning|Grok 4.1 Fast|128000||30000
google-vertex|xai/grok-4.1-fast-reasoning|Grok 4.1 Fast (Reasoning)|128000||30000
google-vertex|xai/grok-4.20-non-reasoning|Grok 4.20 (Non-Reasoning)|2000000||30000
google-vertex|xai/grok-4.20-reasoning|Grok 4.20 (Reasoning)|2000000||30000
google-vertex|xai/grok-4.3|Grok 4.3|200000||30000
google-vertex|xai/grok-4.6|Grok 4.6|524288||500000
google-vertex|xai/grok-4.7|Grok 4.7|524288||500000
google-vertex|zai-org/glm-4.7-maas|GLM-4.7|200000||128000
google-vertex|zai-org/glm-5-maas|GLM-5|200000||128000
google-vertex|zai-org/glm-5.2-maas|GLM-5.2|1000000||64000
google-vertex-anthropic|claude-fable-5-1@default|Claude Fable 5.1|1000000||128000
google-vertex-anthropic|claude-fable-5-2@default|Claude Fable 5.2|1000000||128000
google-vertex-anthropic|claude-fable-5-2@default-fast|Claude Fable 5.2 Fast|1000000||128000
google-vertex-anthropic|claude-fable-5@default|Claude Fable 5|1000000||128000
google-vertex-anthropic|claude-haiku-4-5@20251001|Claude Haiku 4.5|200000||64000
google-vertex-anthropic|claude-haiku-5-5@default|Claude Haiku 5.5|1000000||128000
google-vertex-anthropic|claude-opus-4-1@20250805|Claude Opus 4.1|200000||32000
google-vertex-anthropic|claude-opus-4-5@20251101|Claude Opus 4.5|200000||64000
google-vertex-anthropic|claude-opus-4-6@default|Claude Opus 4.6|1000000||128000
google-vertex-anthropic|claude-opus-4-7@default|Claude Opus 4.7|1000000||128000
google-vertex-anthropic|claude-opus-4-8@default|Claude Opus 4.8|1000000||128000
google-vertex-anthropic|claude-opus-4@20250514|Claude Opus 4|200000||32000
google-vertex-anthropic|claude-opus-5-5@default|Claude Opus 5.5|1000000||128000
google-vertex-anthropic|claude-opus-5@default|Claude Opus 5|1000000||128000
google-vertex-anthropic|claude-sonnet-4-5@20250929|Claude Sonnet 4.5|200000||64000
google-vertex-anthropic|claude-sonnet-4-6@default|Claude Sonnet 4.6|1000000||128000
google-vertex-anthropic|claude-sonnet-4@20250514|Claude Sonnet 4|200000||64000
google-vertex-anthropic|claude-sonnet-5-5@default|Claude Sonnet 5.5|1000000||128000
google-vertex-anthropic|claude-sonnet-5@default|Claude Sonnet 5|1000000||128000
graphn|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
graphn|gemma-4-e4b|Gemma 4 E4B|65536||8192
graphn|glm-5.3|GLM-5.3|250000||131072
graphn|gpt-oss-120b|GPT OSS 120B|131072||131072
graphn|qwen3-80b|Qwen3 80B|131072||32768
graphn|qwen3-vl|Qwen3 VL|262144||65536
graphn|qwen3.8-27b|Qwen3.8 27B|262144||32768
greenpt|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
greenpt|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
greenpt|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
greenpt|devstral-2-123b-instruct-2512|Devstral 2|200000||16384
greenpt|gemma-3-27b-it|Gemma 3 27B|40000||8192
greenpt|gemma4||262144||32768
greenpt|glm-5.1|GLM-5.1|200000||131072
greenpt|glm-5.2|GLM-5.2|1000000||131072
greenpt|glm-5.2-caveman|GLM-5.2 Caveman|1000000||131072
greenpt|glm-5.2-caveman-lite|GLM-5.2 Caveman Lite|1000000||131072
greenpt|glm-5.2-caveman-ultra|GLM-5.2 Caveman Ultra|1000000||131072
greenpt|glm-5.2-honey|GLM-5.2 Honey|1000000||131072
greenpt|glm-5.2-honey-lite|GLM-5.2 Honey Lite|1000000||131072
greenpt|glm-5.2-honey-ultra|GLM-5.2 Honey Ultra|1000000||131072
greenpt|glm-5.2-ponytail|GLM-5.2 Ponytail|1000000||131072
greenpt|glm-5.2-ponytail-lite|GLM-5.2 Ponytail Lite|1000000||131072
greenpt|glm-5.2-ponytail-ultra|GLM-5.2 Ponytail Ultra|1000000||131072
greenpt|glm-5.3|GLM-5.3|1000000||131072
greenpt|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
greenpt|gpt-oss-120b|GPT OSS 120B|131072||131072
greenpt|green-l|Green L|128000||32768
greenpt|green-l-raw|Green L Raw|128000||32768
greenpt|green-r|Green R|131072||131072
greenpt|green-r-raw|Green R Raw|131072||131072
greenpt|holo2-30b-a3b|Holo2 30B A3B|22016||16384
greenpt|kimi-k2.6|Kimi K2.6|262144||262144
greenpt|kimi-k2.6-fast|Kimi K2.6 Fast|262144||262144
greenpt|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
greenpt|kimi-k3|Kimi K3|1048576||1048576
greenpt|llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|100000||16384
greenpt|minimax-m2.5|MiniMax-M2.5|204800||131072
greenpt|mistral-medium-3.5-128b|Mistral Medium 3.5|262144||16384
greenpt|mistral-small-3.2-24b-instruct-2506|Mistral Small 3.2|128000||32768
greenpt|pixtral-12b-2409|Pixtral 12B|128000||4096
greenpt|qwen3-235b-a22b-instruct-2507|Qwen3 235B A22B Instruct 2507|262144||16384
greenpt|qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|128000||32768
greenpt|qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||16384
greenpt|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||32768
greenpt|voxtral-small-24b-2507|Voxtral Small 24B|32768||16384
groq|allam-2-7b|ALLaM-2-7b|4096||4096
groq|canopylabs/orpheus-arabic-saudi|Canopy Labs Orpheus Arabic Saudi|4000||50000
groq|canopylabs/orpheus-v1-english|Canopy Labs Orpheus V1 English|4000||50000
groq|llama-3.1-8b-instant|Llama 3.1 8B|131072||131072
groq|llama-3.3-70b-versatile|Llama 3.3 70B|131072||32768
groq|meta-llama/llama-prompt-guard-2-22m|Llama Prompt Guard 2 22M|512||512
groq|meta-llama/llama-prompt-guard-2-86m|Prompt Guard 2 86M|512||512
groq|openai/gpt-oss-120b|GPT OSS 120B|131072||65536
groq|openai/gpt-oss-20b|GPT OSS 20B|131072||65536
groq|openai/gpt-oss-safeguard-20b|Safety GPT OSS 20B|131072||65536
groq|qwen/qwen3.6-27b|Qwen3.6 27B|131072||16384
groq|qwen/qwen3.8-27b|Qwen3.8 27B|131072||16384
groq|whisper-large-v3|Whisper|448||448
groq|whisper-large-v3-turbo|Whisper Large V3 Turbo|448||448
helicone|chatgpt-4o-latest|OpenAI ChatGPT-4o|128000||16384
helicone|claude-3-haiku-20240307|Anthropic: Claude 3 Haiku|200000||4096
helicone|claude-3.5-haiku|Anthropic: Claude 3.5 Haiku|200000||8192
helicone|claude-3.5-sonnet-v2|Anthropic: Claude 3.5 Sonnet v2|200000||8192
helicone|claude-3.7-sonnet|Anthropic: Claude 3.7 Sonnet|200000||64000
helicone|claude-4.5-haiku|Anthropic: Claude 4.5 Haiku|200000||8192
helicone|claude-4.5-opus|Anthropic: Claude Opus 4.5|200000||64000
helicone|claude-4.5-sonnet|Anthropic: Claude Sonnet 4.5|200000||64000
helicone|claude-haiku-4-5-20251001|Anthropic: Claude 4.5 Haiku (20251001)|200000||8192
helicone|claude-opus-4|Anthropic: Claude Opus 4|200000||32000
helicone|claude-opus-4-1|Anthropic: Claude Opus 4.1|200000||32000
helicone|claude-opus-4-1-20250805|Anthropic: Claude Opus 4.1 (20250805)|200000||32000
helicone|claude-sonnet-4|Anthropic: Claude Sonnet 4|200000||64000
helicone|claude-sonnet-4-5-20250929|Anthropic: Claude Sonnet 4.5 (20250929)|200000||64000
helicone|deepseek-r1-distill-llama-70b|DeepSeek R1 Distill Llama 70B|128000||4096
helicone|deepseek-reasoner|DeepSeek Reasoner|128000||64000
helicone|deepseek-tng-r1t2-chimera|DeepSeek TNG R1T2 Chimera|130000||130000
helicone|deepseek-v3|DeepSeek V3|128000||8192
helicone|deepseek-v3.1-terminus|DeepSeek V3.1 Terminus|128000||16384
helicone|deepseek-v3.2|DeepSeek V3.2|163840||65536
helicone|ernie-4.5-21b-a3b-thinking|Baidu Ernie 4.5 21B A3B Thinking|128000||8000
helicone|gemini-2.5-flash|Google Gemini 2.5 Flash|1048576||65535
helicone|gemini-2.5-flash-lite|Google Gemini 2.5 Flash Lite|1048576||65535
helicone|gemini-2.5-pro|Google Gemini 2.5 Pro|1048576||65536
helicone|gemini-3-pro-preview|Google Gemini 3 Pro Preview|1048576||65536
helicone|gemma-3-12b-it|Google Gemma 3 12B|131072||8192
helicone|gemma2-9b-it|Google Gemma 2|8192||8192
helicone|glm-4.6|Zai GLM-4.6|204800||131072
helicone|gpt-4.1|OpenAI GPT-4.1|1047576||32768
helicone|gpt-4.1-mini|OpenAI GPT-4.1 Mini|1047576||32768
helicone|gpt-4.1-mini-2025-04-14|OpenAI GPT-4.1 Mini|1047576||32768
helicone|gpt-4.1-nano|OpenAI GPT-4.1 Nano|1047576||32768
helicone|gpt-4o|OpenAI GPT-4o|128000||16384
helicone|gpt-4o-mini|OpenAI GPT-4o-mini|128000||16384
helicone|gpt-5|OpenAI GPT-5|400000|272000|128000
helicone|gpt-5-chat-latest|OpenAI GPT-5 Chat Latest|128000||16384
helicone|gpt-5-codex|OpenAI: GPT-5 Codex|400000|272000|128000
helicone|gpt-5-mini|OpenAI GPT-5 Mini|400000|272000|128000
helicone|gpt-5-nano|OpenAI GPT-5 Nano|400000|272000|128000
helicone|gpt-5-pro|OpenAI: GPT-5 Pro|128000||32768
helicone|gpt-5.1|OpenAI GPT-5.1|400000|272000|128000
helicone|gpt-5.1-chat-latest|OpenAI GPT-5.1 Chat|128000||16384
helicone|gpt-5.1-codex|OpenAI: GPT-5.1 Codex|400000|272000|128000
helicone|gpt-5.1-codex-mini|OpenAI: GPT-5.1 Codex Mini|400000|272000|128000
helicone|gpt-oss-120b|OpenAI GPT-OSS 120b|131072||131072
helicone|gpt-oss-20b|OpenAI GPT-OSS 20b|131072||131072
helicone|grok-3|xAI Grok 3|131072||131072
helicone|grok-3-mini|xAI Grok 3 Mini|131072||131072
helicone|grok-4|xAI Grok 4|256000||256000
helicone|grok-4-1-fast-non-reasoning|xAI Grok 4.1 Fast Non-Reasoning|2000000||30000
helicone|grok-4-1-fast-reasoning|xAI Grok 4.1 Fast Reasoning|2000000||2000000
helicone|grok-4-fast-non-reasoning|xAI Grok 4 Fast Non-Reasoning|2000000||2000000
helicone|grok-4-fast-reasoning|xAI: Grok 4 Fast Reasoning|2000000||2000000
helicone|grok-code-fast-1|xAI Grok Code Fast 1|256000||10000
helicone|hermes-2-pro-llama-3-8b|Hermes 2 Pro Llama 3 8B|131072||131072
helicone|kimi-k2-0711|Kimi K2 (07/11)|131072||16384
helicone|kimi-k2-0905|Kimi K2 (09/05)|262144||16384
helicone|kimi-k2-thinking|Kimi K2 Thinking|256000||256000
helicone|llama-3.1-8b-instant|Meta Llama 3.1 8B Instant|131072||32678
helicone|llama-3.1-8b-instruct|Meta Llama 3.1 8B Instruct|16384||16384
helicone|llama-3.1-8b-instruct-turbo|Meta Llama 3.1 8B Instruct Turbo|128000||128000
helicone|llama-3.3-70b-instruct|Meta Llama 3.3 70B Instruct|128000||16400
helicone|llama-3.3-70b-versatile|Meta Llama 3.3 70B Versatile|131072||32678
helicone|llama-4-maverick|Meta Llama 4 Maverick 17B 128E|131072||8192
helicone|llama-4-scout|Meta Llama 4 Scout 17B 16E|131072||8192
helicone|llama-guard-4|Meta Llama Guard 4 12B|131072||1024
helicone|llama-prompt-guard-2-22m|Meta Llama Prompt Guard 2 22M|512||2
helicone|llama-prompt-guard-2-86m|Meta Llama Prompt Guard 2 86M|512||2
helicone|mistral-large-2411|Mistral-Large|128000||32768
helicone|mistral-nemo|Mistral Nemo|128000||16400
helicone|mistral-small|Mistral Small 3.2|128000||16384
helicone|o1|OpenAI: o1|200000||100000
helicone|o1-mini|OpenAI: o1-mini|128000||65536
helicone|o3|OpenAI o3|200000||100000
helicone|o3-mini|OpenAI o3 Mini|200000||100000
helicone|o3-pro|OpenAI o3 Pro|200000||100000
helicone|o4-mini|OpenAI o4 Mini|200000||100000
helicone|qwen2.5-coder-7b-fast|Qwen2.5 Coder 7B fast|32000||8192
helicone|qwen3-235b-a22b-thinking|Qwen3 235B A22B Thinking|262144||81920
helicone|qwen3-30b-a3b|Qwen3 30B A3B|41000||41000
helicone|qwen3-32b|Qwen3 32B|131072||40960
helicone|qwen3-coder|Qwen3 Coder 480B A35B Instruct Turbo|262144||16384
helicone|qwen3-coder-30b-a3b-instruct|Qwen3 Coder 30B A3B Instruct|262144||262144
helicone|qwen3-next-80b-a3b-instruct|Qwen3 Next 80B A3B Instruct|262000||16384
helicone|qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|256000||16384
helicone|sonar|Perplexity Sonar|127000||4096
helicone|sonar-deep-research|Perplexity Sonar Deep Research|127000||4096
helicone|sonar-pro|Perplexity Sonar Pro|200000||4096
helicone|sonar-reasoning|Perplexity Sonar Reasoning|127000||4096
helicone|sonar-reasoning-pro|Perplexity Sonar Reasoning Pro|127000||4096
hetzner|Qwen/Qwen3.6-35B-A3B-FP8|Qwen3.6 35B A3B FP8|262144||262144
hetzner|Qwen3.8-27B||262144||262144
hopper|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
hopper|deepseek-v4.1-flash-1017-abliterated|DeepSeek V4.1 Flash 1017 Abliterated|1048576||1048576
hostinger-router|claude-fable-5|Claude Fable 5|1000000||128000
hostinger-router|claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
hostinger-router|claude-opus-5|Claude Opus 5|1000000||128000
hostinger-router|claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|1000000||64000
hostinger-router|claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
hostinger-router|claude-sonnet-5|Claude Sonnet 5|1000000||128000
hostinger-router|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
hostinger-router|kimi-k3|Kimi K3|1048576||1048576
hpc-ai|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
hpc-ai|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1048576||128000
hpc-ai|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1002000||128000
hpc-ai|minimax/minimax-m2.5|MiniMax-M2.5|196000||195000
hpc-ai|moonshotai/kimi-k2.5|Kimi K2.5|256000||256000
hpc-ai|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|256000||256000
hpc-ai|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
hpc-ai|zai-org/glm-5.1|GLM 5.1|202000||202000
hpc-ai|zai-org/glm-5.2|GLM-5.2|1048576||131072
huawei-maas|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
huawei-maas|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
huawei-maas|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
huawei-maas|glm-5.1|GLM-5.1|200000||131072
huawei-maas|glm-5.2|GLM-5.2|1000000||131072
huawei-maas|glm-5.3|GLM-5.3|1000000||131072
huawei-maas|openpangu-2.0-flash|openPangu 2.0 Flash|524288||131072
huawei-maas|openpangu-2.0-pro|openPangu 2.0 Pro|524288||131072
hubris|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
hubris|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
hubris|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000||128000
hubris|anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
hubris|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
hubris|anthropic/claude-opus-4.1|Claude Opus 4.1 (latest)|200000||32000
hubris|anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
hubris|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
hubris|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
hubris|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
hubris|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
hubris|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
hubris|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|1000000||64000
hubris|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||64000
hubris|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
hubris|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
huggingface|MiniMaxAI/MiniMax-M1-80k|MiniMax M1 80K|1000000||80000
huggingface|MiniMaxAI/MiniMax-M2|MiniMax-M2|204800||131072
huggingface|MiniMaxAI/MiniMax-M2.1|MiniMax-M2.1|204800||131072
huggingface|MiniMaxAI/MiniMax-M2.5|MiniMax-M2.5|204800||131072
huggingface|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|204800||131072
huggingface|MiniMaxAI/MiniMax-M3|MiniMax-M3|524288||512000
huggingface|MiniMaxAI/MiniMax-M3.1-Flash|MiniMax-M3.1-Flash|1000000||512000
huggingface|Qwen/Qwen2.5-Coder-32B-Instruct|Qwen2.5-Coder-32B-Instruct|131072||8192
huggingface|Qwen/Qwen3-235B-A22B|Qwen3 235B-A22B|40960||16384
huggingface|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507|262144||16384
huggingface|Qwen/Qwen3-235B-A22B-Thinking-2507|Qwen3-235B-A22B-Thinking-2507|262144||81920
huggingface|Qwen/Qwen3-30B-A3B|Qwen3 30B A3B|40960||16384
huggingface|Qwen/Qwen3-32B|Qwen3 32B|131072||16384
huggingface|Qwen/Qwen3-8B|Qwen3 8B|40960||32768
huggingface|Qwen/Qwen3-Coder-30B-A3B-Instruct|Qwen3-Coder 30B-A3B Instruct|262144||65536
huggingface|Qwen/Qwen3-Coder-480B-A35B-Instruct|Qwen3-Coder-480B-A35B-Instruct|262144||65536
huggingface|Qwen/Qwen3-Coder-Next|Qwen3-Coder-Next|262144||65536
huggingface|Qwen/Qwen3-Embedding-4B|Qwen 3 Embedding 4B|32768||
huggingface|Qwen/Qwen3-Embedding-8B|Qwen 3 Embedding 8B|32768||
huggingface|Qwen/Qwen3-Next-80B-A3B-Instruct|Qwen3-Next-80B-A3B-Instruct|262144||32768
huggingface|Qwen/Qwen3-VL-235B-A22B-Instruct|Qwen3 VL 235B A22B Instruct|131072||32768
huggingface|Qwen/Qwen3-VL-235B-A22B-Thinking|Qwen3 VL 235B A22B Thinking|131072||32768
huggingface|Qwen/Qwen3-VL-30B-A3B-Instruct|Qwen3 VL 30B A3B Instruct|131072||32768
huggingface|Qwen/Qwen3.5-122B-A10B|Qwen3.5 122B-A10B|262144||65536
huggingface|Qwen/Qwen3.5-27B|Qwen3.5 27B|262144||65536
huggingface|Qwen/Qwen3.5-35B-A3B|Qwen3.5 35B-A3B|262144||65536
huggingface|Qwen/Qwen3.5-397B-A17B|Qwen3.5-397B-A17B|262144||32768
huggingface|Qwen/Qwen3.5-9B|Qwen3.5 9B|262144||65536
huggingface|Qwen/Qwen3.6-27B|Qwen3.6 27B|262144||65536
huggingface|Qwen/Qwen3.6-35B-A3B|Qwen3.6 35B-A3B|262144||65536
huggingface|Qwen/Qwen3.8-2.4T-A95B|Qwen3.8 2.4T A95B|262144||131072
huggingface|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
huggingface|XiaomiMiMo/MiMo-V2.5|MiMo-V2.5|262144||131072
huggingface|XiaomiMiMo/MiMo-V2.5-Pro|MiMo-V2.5-Pro|1048576||131072
huggingface|deepseek-ai/DeepSeek-R1|DeepSeek-R1|64000||32768
huggingface|deepseek-ai/DeepSeek-R1-0528|DeepSeek-R1-0528|163840||32768
huggingface|deepseek-ai/DeepSeek-V3|DeepSeek-V3|64000||8192
huggingface|deepseek-ai/DeepSeek-V3-0324|DeepSeek V3 0324|163840||163840
huggingface|deepseek-ai/DeepSeek-V3.1|DeepSeek-V3.1|131072||8192
huggingface|deepseek-ai/DeepSeek-V3.2|DeepSeek-V3.2|163840||65536
huggingface|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1048576||384000
huggingface|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||384000
huggingface|deepseek-ai/DeepSeek-V4-Flash-Vision-Exp|DeepSeek V4 Flash Vision Exp|1048576||384000
huggingface|deepseek-ai/DeepSeek-V4-Pro|DeepSeek V4 Pro|1048576||393216
huggingface|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1000000||384000
huggingface|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
huggingface|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
huggingface|google/gemma-3-12b-it|Gemma 3 12B IT|131072||131072
huggingface|google/gemma-3-27b-it|Gemma 3 27B IT|131072||131072
huggingface|google/gemma-3-4b-it|Gemma 3 4B IT|131072||131072
huggingface|google/gemma-4-26B-A4B-it|Gemma 4 26B A4B IT|262144||32768
huggingface|google/gemma-4-31B-it|Gemma 4 31B IT|262144||32768
huggingface|meta-llama/Llama-3.1-8B-Instruct|Llama-3.1-8B-Instruct|131072||4096
huggingface|meta-llama/Llama-3.3-70B-Instruct|Llama-3.3-70B-Instruct|131072||4096
huggingface|meta-llama/Llama-Guard-4-12B|Llama Guard 4 12B|163840||163840
huggingface|moonshotai/Kimi-K2-Instruct|Kimi-K2-Instruct|131072||16384
huggingface|moonshotai/Kimi-K2-Instruct-0905|Kimi-K2-Instruct-0905|262144||16384
huggingface|moonshotai/Kimi-K2-Thinking|Kimi-K2-Thinking|262144||262144
huggingface|moonshotai/Kimi-K2.5|Kimi-K2.5|262144||262144
huggingface|moonshotai/Kimi-K2.6|Kimi-K2.6|262144||262144
huggingface|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
huggingface|moonshotai/Kimi-K3|Kimi K3|1000000||1000000
huggingface|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
huggingface|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
huggingface|openai/gpt-oss-20b|GPT OSS 20B|131072||131072
huggingface|stepfun-ai/Step-3.5-Flash|Step 3.5 Flash|262144||256000
huggingface|stepfun-ai/Step-3.7-Flash|Step 3.7 Flash|262144||256000
huggingface|tencent/Hy3|Hy3|262144|192000|128000
huggingface|tencent/Hy4-preview|Hy4 preview|1000000||64000
huggingface|thinkingmachines/Inkling|Inkling|1048576||1048576
huggingface|thinkingmachines/Inkling-2-Small|Inkling 2 Small|1048576||131072
huggingface|thinkingmachines/Inkling-Small|Inkling Small|524288||524288
huggingface|zai-org/AutoGLM-Phone-9B-Multilingual|AutoGLM Phone 9B Multilingual|65536||65536
huggingface|zai-org/GLM-4.5|GLM-4.5|131072||98304
huggingface|zai-org/GLM-4.5-Air|GLM-4.5-Air|131072||98304
huggingface|zai-org/GLM-4.5V|GLM-4.5V|65536||16384
huggingface|zai-org/GLM-4.6|GLM-4.6|204800||131072
huggingface|zai-org/GLM-4.6V|GLM-4.6V|131072||32768
huggingface|zai-org/GLM-4.6V-Flash|GLM-4.6V-Flash|131072||32768
huggingface|zai-org/GLM-4.7|GLM-4.7|204800||131072
huggingface|zai-org/GLM-4.7-Flash|GLM-4.7-Flash|200000||128000
huggingface|zai-org/GLM-5|GLM-5|202752||131072
huggingface|zai-org/GLM-5.1|GLM-5.1|202752||131072
huggingface|zai-org/GLM-5.2|GLM-5.2|262144||131072
huggingface|zai-org/GLM-5.3|GLM-5.3|1048576||131072
huggingface|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||131072
humain|humain-m3-preview|HUMAIN M3 Preview|204800||16384
humain|humain-m3-research-preview|HUMAIN M3 Research Preview|1048576||16384
hyper|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||262144
hyper|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||262144
hyper|deepseek-v4.1-flash-1017-economy|DeepSeek V4.1 Flash 1017 (Economy)|1000000||384000
hyper|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|256000||25600
hyper|glm-5.3|GLM-5.3|1000000||128000
hyper|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
hyper|gpt-oss-120b|GPT OSS 120B|131072||13107
hyper|inkling|Inkling|1048576||65536
hyper|kimi-k3|Kimi K3|1048576||16000
hyper|kimi-k3.1-pro|Kimi K3.1 Pro|1000000||262144
hyper|minimax-m3|MiniMax-M3|512000||512000
hyper|muse-spark-open|Muse Spark Open|1048576||1048576
hyper|prism|Prism|1000000||131072
hyper|prism-core|Prism Core|1000000||131072
hyper|prism-flash|Prism Flash|1000000||131072
hyper|qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1000000||128000
hyper|qwen3.8-27b|Qwen3.8 27B|1000000||128000
hyper|qwen3.8-flash|Qwen3.8 Flash|1000000||128000
hyper|qwen3.8-max|Qwen3.8 Max Preview|1000000||65536
hyper|qwen4-max|Qwen4 Max|1000000||128000
impossibl|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
impossibl|anthropic/claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
impossibl|anthropic/claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
impossibl|anthropic/claude-opus-4-6|Claude Opus 4.6|1000000||128000
impossibl|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
impossibl|anthropic/claude-opus-4-8|Claude Opus 4.8|1000000||128000
impossibl|anthropic/claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
impossibl|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
impossibl|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
impossibl|cerebras/gpt-oss-120b|GPT OSS 120B|131072||131072
impossibl|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
impossibl|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
impossibl|fireworks/glm-5.2|GLM-5.2|1000000||131072
impossibl|fireworks/gpt-oss-120b|GPT OSS 120B|131072||131072
impossibl|fireworks/gpt-oss-20b|GPT OSS 20B|131072||131072
impossibl|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
impossibl|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
impossibl|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
impossibl|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
impossibl|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
impossibl|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
impossibl|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
impossibl|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
impossibl|groq/gpt-oss-120b|GPT OSS 120B|131072||131072
impossibl|groq/gpt-oss-20b|GPT OSS 20B|131072||131072
impossibl|moonshotai/kimi-k3|Kimi K3|1048576||1048576
impossibl|openai/gpt-3.5-turbo|GPT-3.5-turbo|16385||4096
impossibl|openai/gpt-4-turbo|GPT-4 Turbo|128000||4096
impossibl|openai/gpt-4.1|GPT-4.1|1047576||32768
impossibl|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
impossibl|openai/gpt-4.1-nano|GPT-4.1 nano|1047576||32768
impossibl|openai/gpt-4o|GPT-4o|128000||16384
impossibl|openai/gpt-4o-mini|GPT-4o mini|128000||16384
impossibl|openai/gpt-5|GPT-5|400000|272000|128000
impossibl|openai/gpt-5-codex|GPT-5-Codex|400000|272000|128000
impossibl|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
impossibl|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
impossibl|openai/gpt-5-pro|GPT-5 Pro|400000|272000|272000
impossibl|openai/gpt-5.1|GPT-5.1|400000|272000|128000
impossibl|openai/gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
impossibl|openai/gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
impossibl|openai/gpt-5.2|GPT-5.2|400000|272000|128000
impossibl|openai/gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
impossibl|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
impossibl|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
impossibl|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
impossibl|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
impossibl|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
impossibl|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
impossibl|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
impossibl|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
impossibl|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
impossibl|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
impossibl|openai/o1|o1|200000||100000
impossibl|openai/o3|o3|200000||100000
impossibl|openai/o3-mini|o3-mini|200000||100000
impossibl|openai/o4-mini|o4-mini|200000||100000
impossibl|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
impossibl|qwen/qwen3.7-max|Qwen3.7 Max|1000000||131072
impossibl|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
impossibl|qwen/qwen3.8-max-preview|Qwen3.8 Max Preview|1000000||131072
impossibl|thinkingmachines/inkling|Inkling|65536||65536
impossibl|xai/grok-4.20-0309-non-reasoning|Grok 4.20 (Non-Reasoning)|1000000||30000
impossibl|xai/grok-4.20-0309-reasoning|Grok 4.20 (Reasoning)|1000000||30000
impossibl|xai/grok-4.3|Grok 4.3|1000000||30000
impossibl|xai/grok-4.5|Grok 4.5|500000||500000
impossibl|xai/grok-build-0.1|Grok Build 0.1|256000||256000
impossibl|xiaomi/mimo-v2.5|MiMo-V2.5|1048576||131072
impossibl|zai/glm-4.5|GLM-4.5|131072||98304
impossibl|zai/glm-4.5-air|GLM-4.5-Air|131072||98304
impossibl|zai/glm-4.6|GLM-4.6|204800||131072
impossibl|zai/glm-4.7|GLM-4.7|204800||131072
impossibl|zai/glm-5|GLM-5|204800||131072
impossibl|zai/glm-5-turbo|GLM-5-Turbo|200000||131072
impossibl|zai/glm-5.1|GLM-5.1|200000||131072
impossibl|zai/glm-5.2|GLM-5.2|1000000||131072
inception|mercury-2|Mercury 2|128000||50000
inception|mercury-2.5|Mercury 2.5|260000||65536
inception|mercury-3|Mercury 3|1000000||131072
inception|mercury-edit-2|Mercury Edit 2|32000||8192
inceptron|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||1048576
inceptron|moonshotai/Kimi-K2.6|Kimi K2.6|262144||262144
inceptron|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
inceptron|zai-org/GLM-5.2|GLM 5.2|1048576||1048576
inceptron|zai-org/GLM-5.3|GLM 5.3|1048576||1048576
inceptron|zai-org/GLM-5.3-Flash|GLM 5.3 Flash|1048576||1048576
inco|deepseek-v4.1-flash:fast|DeepSeek V4.1 Flash|1000000||384000
inco|glm-5.3|GLM-5.3|1000000||131072
inco|glm-5.3-flash:fast|GLM-5.3-Flash|1000000||131072
inco|glm-5.3:fast|GLM-5.3 Fast|1000000||131072
inco|kimi-k3:fast|Kimi K3|1048576||1048576
inco|minimax-m3|MiniMax-M3|1048576||512000
inco|minimax-m3:fast|MiniMax M3 Fast|1048576||512000
infer|infer/claude-fable-5-1:low-cost|Claude Fable 5.1 (Low cost)|1000000||128000
infer|infer/claude-opus-5-5:low-cost|Claude Opus 5.5 (Low cost)|1000000||128000
infer|infer/claude-sonnet-5-5:low-cost|Claude Sonnet 5.5 (Low cost)|1000000||128000
infer|infer/gemini-3.1-pro-preview:low-cost|Gemini 3.1 Pro Preview (Low cost)|199999||65536
infer|infer/gemini-3.8-flash:low-cost|Gemini 3.8 Flash (Low cost)|1048576||65536
infer|infer/gpt-5.6-sol:official|GPT-5.6 Sol (Official API)|271999||128000
infer|infer/gpt-6-astra:low-cost|GPT-6 Astra (Low cost)|271999||128000
infer|infer/gpt-6-astra:official|GPT-6 Astra (Official API)|271999||128000
infer|infer/gpt-6.1-sol:low-cost|GPT-6.1 Sol (Low cost)|271999||128000
infer|infer/grok-4.7:low-cost|Grok 4.7 (Low cost)|199999||199999
inferall|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|1000000||128000
inferall|nvidia/nemotron-3.5-lightning-30b-a3b|Nemotron 3.5 Lightning 30B A3B|262144||262144
inferall|nvidia/nemotron-3.5-super-vl-120b-a12b|Nemotron 3.5 Super VL 120B A12B|1048576||8192
inferall|openai/gpt-oss-20b|GPT OSS 20B|131072||131072
inferall|z-ai/glm-5.3|GLM-5.3|1000000||131072
inferall|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
inference|google/gemma-3|Google Gemma 3|125000||4096
inference|meta/llama-3.1-8b-instruct|Llama 3.1 8B Instruct|16000||4096
inference|meta/llama-3.2-11b-vision-instruct|Llama 3.2 11B Vision Instruct|16000||4096
inference|meta/llama-3.2-1b-instruct|Llama 3.2 1B Instruct|16000||4096
inference|meta/llama-3.2-3b-instruct|Llama 3.2 3B Instruct|16000||4096
inference|mistral/mistral-nemo-12b-instruct|Mistral Nemo 12B Instruct|16000||4096
inference|osmosis/osmosis-structure-0.6b|Osmosis Structure 0.6B|4000||2048
inference|qwen/qwen-2.5-7b-vision-instruct|Qwen 2.5 7B Vision Instruct|125000||4096
inference|qwen/qwen3-embedding-4b|Qwen 3 Embedding 4B|32000||2048
inference-coop|greenpt/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
inference-coop|greenpt/glm-5.3|GLM-5.3|1000000||131072
inference-coop|greenpt/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
inference-coop|regolo/apertus-70b|Apertus 1.5 70B|262144||8192
inference-coop|regolo/qwen3.5-122b|Qwen3.5-122B|262144||16384
inference-coop|tinfoil/deepseek-v4-1-flash|DeepSeek V4.1 Flash|1048576||384000
inference-coop|tinfoil/glm-5.3|GLM-5.3|1048576||131072
inference-coop|tinfoil/gpt-oss-120b|GPT OSS 120B|131072||131072
inferenceapis|MiniMaxAI/MiniMax-M3|MiniMax-M3|524288||512000
inferenceapis|Qwen/Qwen3.8-Flash|Qwen3.8 Flash|1000000||131072
inferenceapis|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1048576||384000
inferenceapis|deepseek-ai/DeepSeek-V4-Pro|DeepSeek V4 Pro|1048576||384000
inferenceapis|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
inferenceapis|meta-llama/Llama-3.3-70B-Instruct-Turbo|Llama-3.3-70B-Instruct|131072||4096
inferenceapis|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
inferenceapis|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
inferenceapis|openai/gpt-oss-20b|GPT OSS 20B|131072||131072
inferenceapis|zai-org/GLM-5.3|GLM-5.3|1000000||131072
inferenceapis|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1000000||131072
inferris|glm-5.3|GLM-5.3|131072||131072
inferris|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
inferris|kimi-k3|Kimi K3|262144||262144
inferris|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
infersia|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393216
infersia|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1048576||524288
infersia|reflection/beam-1.0-501b-a23b|Beam 1.0 501B A23B|1048576||131072
infersia|tencent/hy4-preview|Hy4 preview|1048576||131072
infersia|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048320||131072
infersia|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
inferx|Agents-A1||262000||100000
inferx|Devstral-2-123B-Instruct-2512-int4-AutoRound||128000||128000
inferx|Ornith-1.0-35B-FP8||262000||100000
inferx|Qwen3-Coder-Next-FP8|Qwen3 Coder Next FP8|256144||65536
inferx|Qwen3-Coder-Next-FP8-no-thinking||260000||65536
inferx|Qwen3-Embedding-8B||32768||
inferx|Qwen3.6-27B-FP8|Qwen3.6 27B FP8|262144||65536
inferx|Qwen3.6-35B-A3B-FP8|Qwen3.6 35B A3B FP8|262000||65536
inferx|Qwen3.6-35B-A3B-fp8-no-thinking||262000||65536
inferx|deepseek-v4-flash||1000000||100000
inferx|gemma-4-31B-it-fp8|Gemma 4 31B IT FP8|262144||32768
inferx|mimo-v25||1000000||100000
infomaniak|Qwen/Qwen3.5-122B-A10B-FP8|Qwen3.5 122B-A10B FP8|200000|200000|65536
infomaniak|Qwen/Qwen3.5-397B-A17B-FP8|Qwen3.5 397B-A17B FP8|200000|200000|65536
infomaniak|bge_multilingual_gemma2|BGE Multilingual Gemma2|8000|8000|3584
infomaniak|google/gemma-4-31B-it|Gemma 4 31B IT|100000|100000|32768
infomaniak|mini_lm_l12_v2|All-MiniLM-L12-v2|128|128|384
infomaniak|mistralai/Ministral-3-14B-Instruct-2512|Ministral 3 14B Instruct|100000|100000|25600
infomaniak|mistralai/Mistral-Small-4-119B-2603|Mistral Small 4|256000|256000|256000
infomaniak|moonshotai/Kimi-K2.6|Kimi K2.6|256000|256000|256000
infomaniak|nvidia/NVIDIA-Nemotron-3-Nano-30B-A3B-FP8|Nemotron 3 Nano 30B A3B FP8|1000000|1000000|262144
infomaniak|swiss-ai/Apertus-v1.5-70B|Apertus v1.5 70B|100000|100000|8192
io-net|Intel/Qwen3-Coder-480B-A35B-Instruct-int4-mixed-ar|Qwen 3 Coder 480B|106000||4096
io-net|Qwen/Qwen2.5-VL-32B-Instruct|Qwen 2.5 VL 32B Instruct|32000||4096
io-net|Qwen/Qwen3-235B-A22B-Thinking-2507|Qwen 3 235B Thinking|262144||4096
io-net|Qwen/Qwen3-Next-80B-A3B-Instruct|Qwen 3 Next 80B Instruct|262144||4096
io-net|deepseek-ai/DeepSeek-R1-0528|DeepSeek R1|128000||4096
io-net|meta-llama/Llama-3.2-90B-Vision-Instruct|Llama 3.2 90B Vision Instruct|16000||4096
io-net|meta-llama/Llama-3.3-70B-Instruct|Llama 3.3 70B Instruct|128000||4096
io-net|meta-llama/Llama-4-Maverick-17B-128E-Instruct-FP8|Llama 4 Maverick 17B 128E Instruct|430000||4096
io-net|mistralai/Devstral-Small-2505|Devstral Small 2505|128000||4096
io-net|mistralai/Magistral-Small-2506|Magistral Small 2506|128000||4096
io-net|mistralai/Mistral-Large-Instruct-2411|Mistral Large Instruct 2411|128000||4096
io-net|mistralai/Mistral-Nemo-Instruct-2407|Mistral Nemo Instruct 2407|128000||4096
io-net|moonshotai/Kimi-K2-Instruct-0905|Kimi K2 Instruct|32768||4096
io-net|moonshotai/Kimi-K2-Thinking|Kimi K2 Thinking|32768||4096
io-net|openai/gpt-oss-120b|GPT-OSS 120B|131072||4096
io-net|openai/gpt-oss-20b|GPT-OSS 20B|64000||4096
io-net|zai-org/GLM-4.6|GLM 4.6|200000||4096
isoquant|deepseek-v4.1-flash-1017-fast|DeepSeek V4.1 Flash 1017 Fast|1048576||943718
isoquant|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
iteracompute|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
iteracompute|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
iteracompute|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
iteracompute|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
iteracompute|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (legacy alias)|1048576||393216
iteracompute|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||393216
iteracompute|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
iteracompute|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393216
iteracompute|gemini/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
iteracompute|gemini/gemini-4-argon|Gemini 4 Argon|1048576||65536
iteracompute|minimax/minimax-m2.5|MiniMax-M2.5|204800||16384
iteracompute|minimax/minimax-m2.7|MiniMax-M2.7|204800||16384
iteracompute|minimax/minimax-m3|MiniMax-M3|1048576||524288
iteracompute|moonshotai/kimi-k2.5|Kimi K2.5|262144||16384
iteracompute|moonshotai/kimi-k2.6|Kimi K2.6|262144||16384
iteracompute|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
iteracompute|moonshotai/kimi-k3|Kimi K3|1048576||1048576
iteracompute|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
iteracompute|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
iteracompute|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
iteracompute|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1048576||131072
iteracompute|qwen/qwen3.8-27b|Qwen3.8 27B|131072||8192
iteracompute|qwen/qwen3.8-flash|Qwen3.8 Flash|1048576||131072
iteracompute|qwen/qwen3.8-max|Qwen3.8 Max|1048576||131072
iteracompute|z-ai/glm-5.2|GLM-5.2|1048576||131072
iteracompute|z-ai/glm-5.3|GLM-5.3|1048576||131072
iteracompute|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
jad-ai|jad-ai|Jad CoWork|65000||32000
jad-ai|jad-code|Jad Code|256000||16384
jad-ai|jad-go|Jad Go|256000||16384
jalapeno|DeepSeek-V4-Flash|DeepSeek V4 Flash|1048576||384000
jalapeno|DeepSeek-V4-Pro|DeepSeek V4 Pro|1048576||384000
jalapeno|GLM-5.1||202752||131072
jalapeno|GLM-5.2||1048576||131072
jalapeno|Hy3||202752|192000|128000
jalapeno|Kimi-K2.5|Kimi K2.5|262144||180224
jalapeno|Kimi-K2.7-Code|Kimi K2.7 Code|271360||262144
jalapeno|Kimi-K3|Kimi K3|1048576||1048576
jalapeno|MiniMax-M3||524288||512000
jalapeno|Qwen3-Next-80B-A3B-Instruct|Qwen3-Next 80B-A3B Instruct|129024||32768
jalapeno|Qwen3-Next-80B-A3B-Thinking|Qwen3-Next 80B-A3B (Thinking)|262144||32768
jalapeno|Qwen3-VL-235B-A22B-Instruct|Qwen3 VL 235B A22B Instruct|129024||32768
jalapeno|Qwen3-VL-235B-A22B-Thinking|Qwen3 VL 235B A22B Thinking|131072||32768
jalapeno|Qwen3.5-122B-A10B|Qwen3.5 122B-A10B|262144||65536
jalapeno|Qwen3.5-27B|Qwen3.5 27B|262144||65536
jalapeno|Qwen3.5-35B-A3B|Qwen3.5 35B-A3B|262144||65536
jalapeno|Qwen3.5-397B-A17B|Qwen3.5 397B-A17B|262144||65536
jiekou|baidu/ernie-4.5-300b-a47b-paddle|ERNIE 4.5 300B A47B|123000||12000
jiekou|baidu/ernie-4.5-vl-424b-a47b|ERNIE 4.5 VL 424B A47B|123000||16000
jiekou|claude-haiku-4-5-20251001||200000||64000
jiekou|claude-opus-4-1-20250805||200000||32000
jiekou|claude-opus-4-20250514||200000||32000
jiekou|claude-opus-4-5-20251101||200000||65536
jiekou|claude-opus-4-6||1000000||128000
jiekou|claude-sonnet-4-20250514||200000||64000
jiekou|claude-sonnet-4-5-20250929||200000||64000
jiekou|deepseek/deepseek-r1-0528|DeepSeek R1 0528|163840||32768
jiekou|deepseek/deepseek-v3-0324|DeepSeek V3 0324|163840||163840
jiekou|deepseek/deepseek-v3.1|DeepSeek V3.1|163840||32768
jiekou|gemini-2.5-flash||1048576||65535
jiekou|gemini-2.5-flash-lite||1048576||65535
jiekou|gemini-2.5-flash-lite-preview-06-17||1048576||65535
jiekou|gemini-2.5-flash-lite-preview-09-2025||1048576||65536
jiekou|gemini-2.5-flash-preview-05-20||1048576||65536
jiekou|gemini-2.5-pro||1048576||65535
jiekou|gemini-2.5-pro-preview-06-05||1048576||65536
jiekou|gemini-3-flash-preview||1048576||65536
jiekou|gemini-3-pro-preview||1048576||65536
jiekou|gpt-5-chat-latest||400000|272000|128000
jiekou|gpt-5-codex||400000|272000|128000
jiekou|gpt-5-mini||400000|272000|128000
jiekou|gpt-5-nano||400000|272000|128000
jiekou|gpt-5-pro||400000|272000|272000
jiekou|gpt-5.1||400000|272000|128000
jiekou|gpt-5.1-codex||400000|272000|128000
jiekou|gpt-5.1-codex-max||400000|272000|128000
jiekou|gpt-5.1-codex-mini||400000|272000|128000
jiekou|gpt-5.2||400000|272000|128000
jiekou|gpt-5.2-codex||400000|272000|128000
jiekou|gpt-5.2-pro||400000|272000|128000
jiekou|grok-4-0709||256000||8192
jiekou|grok-4-1-fast-non-reasoning||2000000||30000
jiekou|grok-4-1-fast-reasoning||2000000||30000
jiekou|grok-4-fast-non-reasoning||2000000||2000000
jiekou|grok-4-fast-reasoning||2000000||2000000
jiekou|grok-code-fast-1||256000||10000
jiekou|minimax/minimax-m2.1|Minimax M2.1|204800||131072
jiekou|minimaxai/minimax-m1-80k|MiniMax M1|1000000||40000
jiekou|moonshotai/kimi-k2-0905|Kimi K2 0905|262144||100352
jiekou|moonshotai/kimi-k2-instruct|Kimi K2 Instruct|131072||100352
jiekou|moonshotai/kimi-k2.5|Kimi K2.5|262144||262144
jiekou|o3||200000||100000
jiekou|o3-mini||200000||100000
jiekou|o4-mini||200000||100000
jiekou|qwen/qwen3-235b-a22b-fp8|Qwen3 235B A22B|40960||20000
jiekou|qwen/qwen3-235b-a22b-instruct-2507|Qwen3 235B A22B Instruct 2507|131072||16384
jiekou|qwen/qwen3-235b-a22b-thinking-2507|Qwen3 235B A22b Thinking 2507|131072||131072
jiekou|qwen/qwen3-30b-a3b-fp8|Qwen3 30B A3B|40960||20000
jiekou|qwen/qwen3-32b-fp8|Qwen3 32B|40960||20000
jiekou|qwen/qwen3-coder-480b-a35b-instruct|Qwen3 Coder 480B A35B Instruct|262144||65536
jiekou|qwen/qwen3-coder-next||262144||65536
jiekou|qwen/qwen3-next-80b-a3b-instruct|Qwen3 Next 80B A3B Instruct|65536||65536
jiekou|qwen/qwen3-next-80b-a3b-thinking|Qwen3 Next 80B A3B Thinking|65536||65536
jiekou|xiaomimimo/mimo-v2-flash|XiaomiMiMo/MiMo-V2-Flash|262144||131072
jiekou|zai-org/glm-4.5|GLM-4.5|131072||98304
jiekou|zai-org/glm-4.5v|GLM 4.5V|65536||16384
jiekou|zai-org/glm-4.7|GLM-4.7|204800||131072
jiekou|zai-org/glm-4.7-flash|GLM-4.7-Flash|200000||128000
joingonka|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|180000||8192
joingonka|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|380000||32768
joingonka|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|390000||8192
jzstoken|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
jzstoken|claude-opus-4-7|Claude Opus 4.7|1000000||128000
jzstoken|claude-opus-4-8|Claude Opus 4.8|1000000||128000
jzstoken|claude-opus-5|Claude Opus 5|1000000||128000
jzstoken|claude-opus-5.5|Claude Opus 5.5|1000000||128000
jzstoken|claude-sonnet-5|Claude Sonnet 5|1000000||128000
jzstoken|claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
jzstoken|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
jzstoken|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
jzstoken|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
jzstoken|glm-5.3|GLM-5.3|1000000||131072
jzstoken|gpt-5.5|GPT-5.5|1050000|922000|128000
jzstoken|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
jzstoken|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
jzstoken|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
jzstoken|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
jzstoken|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
jzstoken|grok-4.7|Grok 4.7|500000||500000
jzstoken|kimi-k2.6|Kimi K2.6|262144||262144
jzstoken|kimi-k3|Kimi K3|1048576||1048576
jzstoken|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
jzstoken|qwen3.8-max|Qwen3.8 Max|1000000||131072
keln|deepseek-ai/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||384000
keln|deepseek-ai/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
keln|deepseek-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
keln|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
keln|minimaxai/minimax-m3.1-flash|MiniMax-M3.1-Flash|1048576||512000
keln|moonshotai/kimi-k3|Kimi K3|1048576||1048576
keln|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
keln|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|262144||128000
keln|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
keln|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1000000||131072
keln|qwen/qwen3.8-27b|Qwen3.8 27B|1000000||32768
keln|zai-org/glm-5.2|GLM-5.2|1048576||131072
keln|zai-org/glm-5.3|GLM-5.3|1048576||131072
keln|zai-org/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
kenari|beam-1-0:free|Beam 1.0 (Free)|262144||131072
kenari|claude-fable-5|Claude Fable 5|1000000||128000
kenari|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
kenari|claude-opus-4-7|Claude Opus 4.7|1000000||128000
kenari|claude-opus-4-8|Claude Opus 4.8|1000000||128000
kenari|claude-opus-5|Claude Opus 5|1000000||128000
kenari|claude-opus-5-5|Claude Opus 5.5|1000000||128000
kenari|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
kenari|claude-sonnet-5|Claude Sonnet 5|1000000||128000
kenari|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
kenari|deepseek-v4-1-flash|DeepSeek V4.1 Flash|1000000||384000
kenari|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
kenari|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
kenari|gemini-3-1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
kenari|gemini-3-1-pro|Gemini 3.1 Pro Preview|1048576||65536
kenari|gemini-3-6-flash|Gemini 3.6 Flash|1048576||65536
kenari|gemini-3-7-flash|Gemini 3.7 Flash|1048576||65536
kenari|gemini-3-8-flash|Gemini 3.8 Flash|1048576||65536
kenari|gemma-4-31b-it|Gemma 4 31B IT|262144||32768
kenari|glm-4-6v-flash:free|GLM-4.6V-Flash|128000||32768
kenari|glm-4-7-flash:free|GLM-4.7-Flash (Free)|200000||131072
kenari|glm-5-2|GLM-5.2|1000000||131072
kenari|glm-5-3|GLM-5.3|1000000||131072
kenari|glm-5-3-flash|GLM-5.3-Flash|1000000||131072
kenari|gpt-5-6-luna|GPT-5.6 Luna|1050000||128000
kenari|gpt-5-6-sol|GPT-5.6 Sol|1050000||128000
kenari|gpt-6-1-sol|GPT-6.1 Sol|1050000|922000|128000
kenari|gpt-6-1-terra|GPT-6.1 Terra|1050000|922000|128000
kenari|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
kenari|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
kenari|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
kenari|gpt-image-2|GPT-Image-2|272000||16384
kenari|gpt-oss-120b|GPT OSS 120B|131072||131072
kenari|gpt-oss-20b|GPT OSS 20B|131072||131072
kenari|grok-4-5|Grok 4.5|500000||500000
kenari|grok-4-6|Grok 4.6|500000||500000
kenari|grok-4-7|Grok 4.7|500000||500000
kenari|grok-imagine-image|Grok Imagine Image|16000||
kenari|grok-imagine-image-2-0|Grok Imagine Image 2.0|64000||
kenari|grok-imagine-image-quality|Grok Imagine Image Quality|16000||
kenari|hy3|Hy3|196608||128000
kenari|hy4|Hy4|1048576|983010|65536
kenari|hy4-flash|Hy4 flash|1048576|983040|65536
kenari|hy4-flash:free|Hy4 flash (Free)|1048576|983040|65536
kenari|kimi-k2-6|Kimi K2.6|262144||262144
kenari|kimi-k2-7-code|Kimi K2.7 Code|262144||262144
kenari|kimi-k3|Kimi K3|1048576||1048576
kenari|kimi-k3-1-pro|Kimi K3.1 Pro|1048576||1048576
kenari|longcat-2-5:free|LongCat-2.5|1000000||262144
kenari|lyria-3-5|Lyria 3.5|131072||65536
kenari|minimax-m2-7|MiniMax-M2.7|204800||131072
kenari|minimax-m2-7-highspeed|MiniMax-M2.7-highspeed|204800||131072
kenari|minimax-m3|MiniMax-M3|1048576||512000
kenari|minimax-m3-1-flash|MiniMax-M3.1-Flash|1000000||512000
kenari|muse-ember-1-0|Muse Ember|1048576||524288
kenari|muse-glimmer-30b:free|Muse Glimmer 30B|131072||131072
kenari|muse-spark-1-2|Muse Spark 1.2|1048576||131072
kenari|muse-spark-1-2-contributor|Muse Spark 1.2 Contributor|1048576||131072
kenari|muse-spark-1-3|Muse Spark 1.3|1048576||131072
kenari|muse-spark-1-3-contributor|Muse Spark 1.3 Contributor|1048576||131072
kenari|muse-wonder-1-0|Muse Wonder|1007997||131072
kenari|muse-wonder-full-1-0|Muse Wonder Full|1048576||131072
kenari|nano-banana-2|Nano Banana 2|131072||32768
kenari|nano-banana-2-lite|Nano Banana 2 Lite|65536||4096
kenari|nano-banana-pro|Nano Banana Pro|65536||32768
kenari|nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B|262144||262144
kenari|nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|1000000||128000
kenari|nemotron-3-ultra-550b-a55b:free|Nemotron 3 Ultra 550B A55B|1000000||128000
kenari|particle-1:free|Particle-1 (Free)|1048576||131072
kenari|qwen3-7-plus|Qwen3.7 Plus|1000000||64000
kenari|qwen3-8-max|Qwen3.8 Max|1000000||131072
kenari|solar-mini4:free|Solar Mini 4|524288||131072
kenari|step-3-7-flash|Step 3.7 Flash|256000|256000|256000
kenari|step-5-preview|Step 5 Preview|1000000|1000000|1000000
kenari|whisper-large-v3-turbo|Whisper Large v3 Turbo|448||448
kilo|aion-labs/aion-2.0|AionLabs: Aion-2.0|131072||32768
kilo|aion-labs/aion-3.0|AionLabs: Aion-3.0|131072||32768
kilo|aion-labs/aion-3.0-mini|AionLabs: Aion-3.0-Mini|131072||32768
kilo|aion-labs/aion-3.5|AionLabs: Aion 3.5|262144||32768
kilo|aion-labs/aion-3.5-mini|AionLabs: Aion 3.5 Mini|262144||32768
kilo|aion-labs/aion-rp-llama-3.1-8b|AionLabs: Aion-RP 1.0 (8B)|32768||29491
kilo|amazon/nova-2-lite-v1|Amazon: Nova 2 Lite|1000000||65535
kilo|amazon/nova-lite|Amazon: Nova Lite|300000||8192
kilo|amazon/nova-lite-v1|Amazon: Nova Lite 1.0|300000||5120
kilo|amazon/nova-micro|Amazon: Nova Micro|128000||8192
kilo|amazon/nova-micro-v1|Amazon: Nova Micro 1.0|128000||5120
kilo|amazon/nova-premier-v1|Amazon: Nova Premier 1.0|1000000||32000
kilo|amazon/nova-pro|Amazon: Nova Pro|300000||8192
kilo|amazon/nova-pro-v1|Amazon: Nova Pro 1.0|300000||5120
kilo|anthracite-org/magnum-v4-72b|Magnum v4 72B|32768||4096
kilo|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
kilo|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
kilo|anthropic/claude-fable-5.2|Anthropic: Claude Fable 5.2|1000000||128000
kilo|anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
kilo|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
kilo|anthropic/claude-opus-4.1|Claude Opus 4.1 (latest)|200000||32000
kilo|anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
kilo|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
kilo|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
kilo|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
kilo|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
kilo|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
kilo|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|1000000||64000
kilo|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
kilo|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
kilo|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
kilo|baidu/ernie-5.5-flash-preview:free|Baidu: ERNIE-5.5-Flash-Preview (free)|1024000||921600
kilo|baidu/ernie-light-dt-1.0-intl|Baidu: ERNIE-Light-DT-1.0|1024000||131072
kilo|bytedance-seed/seed-2-1-turbo|ByteDance Seed: Seed 2.1 Turbo|262144||235929
kilo|bytedance-seed/seed-2.0-lite|Seed 2.0 Lite|262144||131072
kilo|bytedance-seed/seed-2.0-mini|Seed 2.0 Mini|262144||131072
kilo|bytedance/ui-tars-1.5-7b|ByteDance: UI-TARS 7B|128000||2048
kilo|callstack/apex|Apex|262144||131072
kilo|cognitivecomputations/dolphin-mistral-24b-venice-edition|Venice: Uncensored|128000||8192
kilo|cohere/command-a|Command A|256000||8192
kilo|cohere/command-a-plus|Cohere: Command A+|192000||64000
kilo|cohere/command-r-08-2024|Command R|128000||4000
kilo|cohere/command-r-plus-08-2024|Command R+|128000||4000
kilo|cohere/command-r7b-12-2024|Command R7B|128000||4000
kilo|cohere/north-mini-code:free|Cohere: North Mini Code (free)|256000||64000
kilo|deepseek/deepseek-chat|DeepSeek Chat|128000||16000
kilo|deepseek/deepseek-chat-v3-0324|DeepSeek V3 0324|128000||115200
kilo|deepseek/deepseek-chat-v3.1|DeepSeek V3.1|163840||147456
kilo|deepseek/deepseek-r1|DeepSeek: DeepSeek-R1|128000||8192
kilo|deepseek/deepseek-r1-0528|DeepSeek R1 0528|163840||32768
kilo|deepseek/deepseek-v3.1-terminus|DeepSeek: DeepSeek V3.1 Terminus|163840||147456
kilo|deepseek/deepseek-v3.2|DeepSeek V3.2|163840||147456
kilo|deepseek/deepseek-v3.2-exp|DeepSeek: DeepSeek V3.2 Exp|163840||147456
kilo|deepseek/deepseek-v3.2-thinking|DeepSeek: DeepSeek V3.2 Thinking|128000||8000
kilo|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1048576||393216
kilo|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||384000
kilo|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1048575||943717
kilo|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1048576||393216
kilo|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||943718
kilo|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
kilo|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||943718
kilo|deepseek/deepseek-v4.1-flash-1017-fast|DeepSeek: DeepSeek V4.1 Flash 1017 Fast|1048576||262144
kilo|deepseek/deepseek-v4.1-flash-1017-ultrafast|DeepSeek: DeepSeek V4.1 Flash 1017 Ultrafast|1048576||1048576
kilo|deepseek/deepseek-v4.1-flash-fast|DeepSeek: DeepSeek V4.1 Flash Fast|1048576||32768
kilo|dots-studio/dots-3-note-preview:free|Dots Studio: Dots3-Note Preview (free)|512000||460800
kilo|elorian/glimpse|Elorian: Glimpse|262144||256000
kilo|fireworks/ember-1|Fireworks: Ember-1|1048576||943718
kilo|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65535
kilo|google/gemini-2.5-flash-image|Nano Banana|32768||8192
kilo|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65535
kilo|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
kilo|google/gemini-2.5-pro-preview|Gemini 2.5 Pro Preview 06-05|1048576||65536
kilo|google/gemini-3-flash|Google: Gemini 3 Flash|1000000||65000
kilo|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
kilo|google/gemini-3-pro-image|Nano Banana Pro|65536||32768
kilo|google/gemini-3-pro-image-preview|Nano Banana Pro Preview|65536||32768
kilo|google/gemini-3.1-flash-image|Nano Banana 2|131072||32768
kilo|google/gemini-3.1-flash-image-preview|Nano Banana 2 Preview|65536||58982
kilo|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
kilo|google/gemini-3.1-flash-lite-image|Nano Banana 2 Lite|65536||58982
kilo|google/gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
kilo|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
kilo|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
kilo|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
kilo|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
kilo|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
kilo|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
kilo|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
kilo|google/gemini-4-argon|Gemini 4 Argon|1048576||943718
kilo|google/gemini-4-carbon|Google: Gemini 4 Carbon|1048576||943718
kilo|google/gemini-4-hydrogen|Google: Gemini 4 Hydrogen|1048576||943718
kilo|google/gemini-nano-banana-2.1|Nano Banana 2.1|65536||58982
kilo|google/gemini-omni-1.1-flash|Google: Gemini Omni 1.1 Flash|131072||65536
kilo|google/gemini-omni-1.2-flash|Google: Gemini Omni 1.2 Flash|131072||65536
kilo|google/gemini-omni-flash-preview|Google: Gemini Omni Flash Preview|1000000||57920
kilo|google/gemma-2-27b-it|Gemma 2 27B|8192||2048
kilo|google/gemma-3-12b-it|Gemma 3 12B IT|131072||16384
kilo|google/gemma-3-27b-it|Gemma 3 27B IT|131072||117964
kilo|google/gemma-3-4b-it|Gemma 3 4B IT|131072||16384
kilo|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||235929
kilo|google/gemma-4-31b-it|Gemma 4 31B IT|262144||16384
kilo|google/lyria-3-clip-preview|Lyria 3 Clip Preview|1048576||65536
kilo|google/lyria-3-pro-preview|Lyria 3 Pro Preview|1048576||65536
kilo|gryphe/mythomax-l2-13b|MythoMax 13B|4096||3686
kilo|humansand/ampersand-v0.1|Ampersand v0.1|1000000||32768
kilo|ibm-granite/granite-4.2-8b|IBM: Granite 4.2 8B|131072||117964
kilo|inception/mercury-3|Mercury 3|1000000||131072
kilo|inclusionai/ling-3.0-flash|inclusionAI: Ling 3.0 Flash|262144||32768
kilo|inclusionai/ling-3.0-flash-fin|inclusionAI: Ling 3.0 Flash Fin|256000||32000
kilo|inclusionai/ling-3.0-flash-sante|inclusionAI: Ling 3.0 Flash Sante|256000||32000
kilo|inclusionai/ling-3.0-flash-vl|inclusionAI: Ling 3.0 Flash VL|131072||32768
kilo|inclusionai/ling-3.0-tiny|inclusionAI: Ling 3.0 Tiny|262144||250000
kilo|inclusionai/ling-3.1-flash|inclusionAI: Ling 3.1 Flash|1000000||262144
kilo|inclusionai/ling-3.1-flash-1019|inclusionAI: Ling 3.1 Flash 1019|1000000||262144
kilo|inference-net/schematron-v2-small|Inference.net: Schematron V2 Small|128000||8192
kilo|inference-net/schematron-v2-turbo|Inference.net: Schematron V2 Turbo|128000||8192
kilo|interfaze/interfaze-beta|Interfaze Beta|1000000||32000
kilo|kilo-auto/balanced|Auto Balanced|1000000||65536
kilo|kilo-auto/efficient|Auto Efficient|1000000||65536
kilo|kilo-auto/free|Auto Free|256000||32768
kilo|kilo-auto/frontier|Auto Frontier|1000000||128000
kilo|kilo-auto/small|Auto Small|262144||32768
kilo|kt/midm-k-3.0-pro|KT: Mi:dm K 3.0 Pro|261795||235615
kilo|liquid/lfm-2.5-24b-a2b|LiquidAI: LFM2.5-24B-A2B|128000||8192
kilo|liquid/lfm-3-1.7b|LiquidAI: LFM3-1.7B|262144||8192
kilo|liquid/lfm-3-1.7b:free|LiquidAI: LFM3-1.7B (free)|262144||8192
kilo|mancer/weaver|Mancer: Weaver (alpha)|8000||6000
kilo|meituan/longcat-2.0|Meituan: LongCat 2.0|1048756||262144
kilo|meituan/longcat-2.5|Meituan: LongCat 2.5|1048576||131072
kilo|meta-llama/llama-3.1-70b-instruct|Llama-3.1-70B-Instruct|131072||8192
kilo|meta-llama/llama-3.1-8b-instruct|Llama-3.1-8B-Instruct|131072||16384
kilo|meta-llama/llama-3.2-1b-instruct|Llama 3.2 1B Instruct|60000||54000
kilo|meta-llama/llama-3.2-3b-instruct|Meta: Llama 3.2 3B Instruct (retires Nov 20)|80000||72000
kilo|meta-llama/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|128000||115200
kilo|meta-llama/llama-4-maverick|Meta: Llama 4 Maverick|524288||32768
kilo|meta-llama/llama-4-scout|Meta: Llama 4 Scout|327680||16384
kilo|meta-llama/llama-guard-4-12b|Meta: Llama Guard 4 12B|163840||16384
kilo|meta/muse-ember|Meta: Muse Ember|1048576||943718
kilo|meta/muse-glimmer-30b|Muse Glimmer 30B|131072||117964
kilo|meta/muse-spark-1.1|Muse Spark 1.1|1048576||943718
kilo|meta/muse-spark-1.2|Muse Spark 1.2|1048576||943718
kilo|meta/muse-spark-1.2-contributor|Meta: Muse Spark 1.2 Contributor|1048576||943718
kilo|meta/muse-spark-1.3|Muse Spark 1.3|1048576||943718
kilo|meta/muse-spark-1.3-contributor|Meta: Muse Spark 1.3 Contributor|1048576||943718
kilo|meta/muse-spark-open|Muse Spark Open|1048576||943718
kilo|meta/muse-wonder|Meta: Muse Wonder|1048576||943718
kilo|microsoft/phi-4|Microsoft: Phi 4|16384||14745
kilo|minimax/minimax-m2|MiniMax: MiniMax M2 (retires Nov 18)|205000||205000
kilo|minimax/minimax-m2.1|MiniMax: MiniMax M2.1|204800||131072
kilo|minimax/minimax-m2.1-lightning|MiniMax: MiniMax M2.1 Lightning (retires Nov 18)|204800||131072
kilo|minimax/minimax-m2.5|MiniMax-M2.5|196608||176947
kilo|minimax/minimax-m2.5-highspeed|MiniMax: MiniMax M2.5 High Speed (retires Nov 18)|204800||131000
kilo|minimax/minimax-m2.7|MiniMax-M2.7|196608||176947
kilo|minimax/minimax-m2.7-highspeed|MiniMax: MiniMax M2.7 High Speed (retires Nov 18)|204800||131100
kilo|minimax/minimax-m3|MiniMax-M3|524288||512000
kilo|minimax/minimax-m3.1-flash|MiniMax: MiniMax M3.1 Flash|1048576||524288
kilo|mistralai/codestral|Mistral: Mistral Codestral|128000||4000
kilo|mistralai/codestral-2508|Codestral 25.08|256000||204800
kilo|mistralai/devstral-2512|Devstral 2|262144||209715
kilo|mistralai/ministral-14b|Mistral: Ministral 14B|262144||256000
kilo|mistralai/ministral-14b-2512|Ministral 3 14B 2512|262144||209715
kilo|mistralai/ministral-3b|Mistral: Ministral 3B|131072||4000
kilo|mistralai/ministral-3b-2512|Ministral 3 3B 2512|131072||104857
kilo|mistralai/ministral-8b|Mistral: Ministral 8B|262144||4000
kilo|mistralai/ministral-8b-2512|Ministral 3 8B 2512|262144||209715
kilo|mistralai/mistral-large|Mistral Large|128000||102400
kilo|mistralai/mistral-large-2407|Mistral Large 2407|131072||104857
kilo|mistralai/mistral-large-2512|Mistral Large 3|262144||209715
kilo|mistralai/mistral-large-4-0|Mistral: Mistral Large 4|1048576||262144
kilo|mistralai/mistral-medium-3|Mistral Medium 3|131072||104857
kilo|mistralai/mistral-medium-3-5|Mistral Medium 3.5|262144||209715
kilo|mistralai/mistral-medium-3.1|Mistral Medium 3.1|131072||104857
kilo|mistralai/mistral-nemo|Mistral Nemo|131072||16384
kilo|mistralai/mistral-saba|Saba|32768||26214
kilo|mistralai/mistral-small|Mistral: Mistral Small|262144||4000
kilo|mistralai/mistral-small-24b-instruct-2501|Mistral Small 3|32768||16384
kilo|mistralai/mistral-small-2603|Mistral Small 4|262144||209715
kilo|mistralai/mistral-small-3.1-24b-instruct|Mistral Small 3.1 24B|128000||102400
kilo|mistralai/mistral-small-3.2-24b-instruct|Mistral Small 3.2 24B|32768||26214
kilo|mistralai/mixtral-8x22b-instruct|Mixtral 8x22B Instruct|65536||52428
kilo|mistralai/voxtral-small-24b-2507|Voxtral Small 24B 2507|32768||26214
kilo|mixedbread/toast-1|Toast 1|131000||4000
kilo|moondream/moondream3-preview|Moondream: Moondream 3 Preview|32000||4096
kilo|moondream/moondream3.1-9b-a2b|Moondream: Moondream 3.1|32000||4096
kilo|moonshotai/kimi-k2|Kimi K2 0711|131072||98304
kilo|moonshotai/kimi-k2-0905|Kimi K2 Instruct 0905|262144||98304
kilo|moonshotai/kimi-k2-thinking|Kimi K2 Thinking|262144||98304
kilo|moonshotai/kimi-k2.5|Kimi K2.5|262144||235929
kilo|moonshotai/kimi-k2.6|Kimi K2.6|262144||235929
kilo|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||235929
kilo|moonshotai/kimi-k2.7-code-highspeed|MoonshotAI: Kimi K2.7 Code High Speed|262144||32768
kilo|moonshotai/kimi-k3|Kimi K3|1048576||943718
kilo|moonshotai/kimi-k3-fast|MoonshotAI: Kimi K3 Fast|1000000||1000000
kilo|moonshotai/kimi-k3.1-pro|MoonshotAI: Kimi K3.1 Pro|1048576||943718
kilo|moonshotai/kimi-k3.1-pro-highspeed|MoonshotAI: Kimi K3.1 Pro Highspeed|1048576||1048576
kilo|morph/morph-v3-fast|Morph: Morph V3 Fast|262144||131072
kilo|morph/morph-v3-large|Morph: Morph V3 Large|262144||131072
kilo|motif-technologies/motif-3|Motif Technologies: Motif 3|262144||235929
kilo|nex-agi/nex-n2.5-mini|Nex AGI: Nex-N2.5-Mini|262144||235929
kilo|nex-agi/nex-n2.5-pro|Nex AGI: Nex-N2.5-Pro|262144||235929
kilo|nex-agi/nex-n2.6|Nex AGI: Nex-N2.6|262144||235929
kilo|nousresearch/hermes-4-405b|Nous: Hermes 4 405B|131072||117964
kilo|nvidia/nemotron-3-nano-30b-a3b|Nemotron 3 Nano 30B A3B|262144||235929
kilo|nvidia/nemotron-3-nano-omni-30b-a3b-reasoning:free|NVIDIA: Nemotron 3 Nano Omni (free)|256000||65536
kilo|nvidia/nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B|262144||16384
kilo|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|262144||16384
kilo|nvidia/nemotron-3-ultra-550b-a55b:free|NVIDIA: Nemotron 3 Ultra (free)|1000000||65536
kilo|nvidia/nemotron-3.5-content-safety|Nemotron 3.5 Content Safety|131072||117964
kilo|nvidia/nemotron-3.5-lightning|Nemotron 3.5 Lightning 30B A3B|262144||235929
kilo|nvidia/nemotron-3.5-lightning:free|NVIDIA: Nemotron 3.5 Lightning (free)|1000000||65536
kilo|nvidia/nemotron-3.5-super-vl|NVIDIA: Nemotron 3.5 Super VL|262144||235929
kilo|nvidia/nemotron-3.5-super-vl:free|NVIDIA: Nemotron 3.5 Super VL (free)|1000000||131072
kilo|nvidia/nemotron-nano-12b-v2-vl|NVIDIA: Nvidia Nemotron Nano 12B V2 VL|131072||131072
kilo|nvidia/nemotron-nano-9b-v2|NVIDIA: Nvidia Nemotron Nano 9B V2|131072||131072
kilo|openai/gpt-3.5-turbo-0613|OpenAI: GPT-3.5 Turbo (older v0613)|4095||3685
kilo|openai/gpt-3.5-turbo-16k|OpenAI: GPT-3.5 Turbo 16k|16385||4096
kilo|openai/gpt-4|GPT-4|8191||4096
kilo|openai/gpt-4.1|GPT-4.1|1047576||32768
kilo|openai/gpt-4.1-fast|OpenAI: GPT-4.1 (Fast)|1047576||32768
kilo|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
kilo|openai/gpt-4.1-mini-fast|OpenAI: GPT-4.1 mini (Fast)|1047576||32768
kilo|openai/gpt-4.1-nano|GPT-4.1 nano|1047576||942818
kilo|openai/gpt-4o|GPT-4o|128000||16384
kilo|openai/gpt-4o-2024-05-13|GPT-4o (2024-05-13)|128000||4096
kilo|openai/gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000||16384
kilo|openai/gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
kilo|openai/gpt-4o-fast|OpenAI: GPT-4o (Fast)|128000||16384
kilo|openai/gpt-4o-mini|GPT-4o mini|128000||16384
kilo|openai/gpt-4o-mini-2024-07-18|OpenAI: GPT-4o-mini (2024-07-18)|128000||16384
kilo|openai/gpt-4o-mini-fast|OpenAI: GPT-4o mini (Fast)|128000||16384
kilo|openai/gpt-5|GPT-5|400000|272000|128000
kilo|openai/gpt-5-codex|OpenAI: GPT-5-Codex|400000|272000|128000
kilo|openai/gpt-5-fast|OpenAI: GPT-5 (Fast)|400000|272000|128000
kilo|openai/gpt-5-image|GPT-5 Image|400000||128000
kilo|openai/gpt-5-image-mini|GPT-5 Image Mini|400000||128000
kilo|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
kilo|openai/gpt-5-mini-fast|OpenAI: GPT-5 mini (Fast)|400000|272000|128000
kilo|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
kilo|openai/gpt-5-pro|GPT-5 Pro|400000|272000|128000
kilo|openai/gpt-5.1|GPT-5.1|400000|272000|128000
kilo|openai/gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
kilo|openai/gpt-5.1-codex-max|GPT-5.1 Codex Max|400000|272000|128000
kilo|openai/gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
kilo|openai/gpt-5.1-thinking|OpenAI: GPT 5.1 Thinking|400000||128000
kilo|openai/gpt-5.1-thinking-fast|OpenAI: GPT 5.1 Thinking (Fast)|400000||128000
kilo|openai/gpt-5.2|GPT-5.2|400000|272000|128000
kilo|openai/gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
kilo|openai/gpt-5.2-fast|OpenAI: GPT 5.2 (Fast)|400000|272000|128000
kilo|openai/gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
kilo|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
kilo|openai/gpt-5.3-codex-fast|OpenAI: GPT 5.3 Codex (Fast)|400000|272000|128000
kilo|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
kilo|openai/gpt-5.4-fast|OpenAI: GPT 5.4 (Fast)|1050000|922000|128000
kilo|openai/gpt-5.4-image-2|GPT-5.4 Image 2|272000||128000
kilo|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
kilo|openai/gpt-5.4-mini-fast|OpenAI: GPT 5.4 Mini (Fast)|400000|272000|128000
kilo|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
kilo|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
kilo|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
kilo|openai/gpt-5.5-fast|OpenAI: GPT 5.5 (Fast) ( )|1000000||128000
kilo|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
kilo|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
kilo|openai/gpt-5.6-luna-fast|OpenAI: GPT 5.6 Luna (Fast)|1050000|922000|128000
kilo|openai/gpt-5.6-luna-pro|GPT-5.6 Luna|1050000|922000|128000
kilo|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
kilo|openai/gpt-5.6-sol-fast|OpenAI: GPT 5.6 Sol (Fast)|1050000|922000|128000
kilo|openai/gpt-5.6-sol-pro|GPT-5.6 Sol|1050000|922000|128000
kilo|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
kilo|openai/gpt-5.6-terra-fast|OpenAI: GPT 5.6 Terra (Fast)|1050000|922000|128000
kilo|openai/gpt-5.6-terra-pro|GPT-5.6 Terra|1050000|922000|128000
kilo|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
kilo|openai/gpt-6-astra-fast|OpenAI: GPT-6 Astra (Fast) ( )|1050000|922000|128000
kilo|openai/gpt-6-astra-pro|OpenAI: GPT-6 Astra Pro ( )|1050000||128000
kilo|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
kilo|openai/gpt-6-luna-fast|OpenAI: GPT-6 Luna (Fast)|1050000|922000|128000
kilo|openai/gpt-6-luna-pro|OpenAI: GPT-6 Luna Pro|1050000||128000
kilo|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
kilo|openai/gpt-6-sol-fast|OpenAI: GPT-6 Sol (Fast)|1050000|922000|128000
kilo|openai/gpt-6-sol-pro|OpenAI: GPT-6 Sol Pro|1050000||128000
kilo|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
kilo|openai/gpt-6.1-sol-fast|OpenAI: GPT-6.1 Sol (Fast)|1050000|922000|128000
kilo|openai/gpt-6.1-sol-pro|OpenAI: GPT-6.1 Sol Pro|1050000||128000
kilo|openai/gpt-6.1-terra|OpenAI: GPT-6.1 Terra|1050000|922000|128000
kilo|openai/gpt-6.1-terra-fast|OpenAI: GPT-6.1 Terra (Fast)|1050000|922000|128000
kilo|openai/gpt-6.1-terra-pro|OpenAI: GPT-6.1 Terra Pro|1050000||128000
kilo|openai/gpt-audio|GPT-Audio|128000||16384
kilo|openai/gpt-audio-mini|GPT-Audio Mini|128000||16384
kilo|openai/gpt-chat-latest|OpenAI: GPT Chat Latest|400000||128000
kilo|openai/gpt-oss-120b|GPT OSS 120B|131072||65536
kilo|openai/gpt-oss-20b|GPT OSS 20B|131072||117964
kilo|openai/gpt-oss-safeguard-120b|OpenAI: GPT OSS Safeguard 120B|128000||16000
kilo|openai/gpt-oss-safeguard-20b|GPT OSS Safeguard 20B|131072||65536
kilo|openai/o1|OpenAI: o1 ( )|200000||100000
kilo|openai/o3|o3|200000||100000
kilo|openai/o3-fast|OpenAI: o3 (Fast)|200000||100000
kilo|openai/o3-mini|OpenAI: o3-mini|200000||100000
kilo|openai/o3-pro|o3-pro|200000||100000
kilo|openai/o4-mini|OpenAI: o4-mini|200000||100000
kilo|openrouter/auto|Auto Router|2000000||32768
kilo|openrouter/bodybuilder|Body Builder (beta)|128000||32768
kilo|openrouter/free|OpenRouter Free Models Router|200000||32768
kilo|openrouter/pareto-code|Pareto Code Router|200000||65536
kilo|paperinstruments/ultramarine-1-flash|Ultramarine 1 Flash|1048576||131000
kilo|particle-ai/particle-1|Particle AI: Particle-1|1048576||131072
kilo|particle-ai/particle-1:free|Particle AI: Particle-1 (free)|1048576||131072
kilo|particle/particle-1|Particle-1|1048576||131072
kilo|perceptron/perceptron-mk1|Perceptron: Perceptron Mk1|32768||8192
kilo|perceptron/perceptron-mk1.5|Perceptron: Perceptron Mk1.5|36864||8192
kilo|perplexity/sonar|Perplexity: Sonar|127072||114364
kilo|perplexity/sonar-deep-research|Perplexity: Sonar Deep Research|128000||115200
kilo|perplexity/sonar-pro|Perplexity: Sonar Pro|200000||8000
kilo|perplexity/sonar-pro-search|Perplexity: Sonar Pro Search|200000||8000
kilo|perplexity/sonar-reasoning-pro|Perplexity: Sonar Reasoning Pro|128000||115200
kilo|prism-ml/ternary-bonsai-2-27b|PrismML: Ternary Bonsai 2 27B|262144||32768
kilo|prism-ml/ternary-bonsai-2-9b|PrismML: Ternary Bonsai 2 9B|262144||65536
kilo|quiverai/arrow-2|Arrow 2|131072||131072
kilo|quiverai/arrow-2-telos|Arrow 2 Telos|131072||131072
kilo|qwen/qwen-2.5-72b-instruct|Qwen2.5 72B Instruct|32768||16384
kilo|qwen/qwen-2.5-coder-32b-instruct|Qwen2.5 Coder 32B Instruct|32768||29491
kilo|qwen/qwen-3-14b|Qwen: Qwen3-14B|40960||16384
kilo|qwen/qwen-plus|Qwen Plus|1000000||32768
kilo|qwen/qwen2.5-vl-72b-instruct|Qwen: Qwen2.5 VL 72B Instruct|128000||115200
kilo|qwen/qwen3-14b|Qwen: Qwen3 14B|40960||16384
kilo|qwen/qwen3-235b-a22b-2507|Qwen: Qwen3 235B A22B Instruct 2507|131072||117964
kilo|qwen/qwen3-235b-a22b-thinking-2507|Qwen: Qwen3 235B A22B Thinking 2507|128000||16384
kilo|qwen/qwen3-30b-a3b|Qwen3 30B A3B|40960||16384
kilo|qwen/qwen3-30b-a3b-instruct-2507|Qwen: Qwen3 30B A3B Instruct 2507|262144||235929
kilo|qwen/qwen3-32b|Qwen3 32B|40960||16384
kilo|qwen/qwen3-coder|Qwen: Qwen3 Coder 480B A35B|262144||65536
kilo|qwen/qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|262144||235929
kilo|qwen/qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
kilo|qwen/qwen3-coder-next|Qwen3 Coder Next|262144||235929
kilo|qwen/qwen3-max-thinking|Qwen: Qwen 3 Max Thinking|256000||65536
kilo|qwen/qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct|262144||16384
kilo|qwen/qwen3-next-80b-a3b-thinking|Qwen: Qwen3 Next 80B A3B Thinking|262144||262144
kilo|qwen/qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|131072||32768
kilo|qwen/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct|262144||16384
kilo|qwen/qwen3-vl-8b-instruct|Qwen: Qwen3 VL 8B Instruct|262144||235929
kilo|qwen/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
kilo|qwen/qwen3.5-27b|Qwen3.5 27B|262144||81920
kilo|qwen/qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||81920
kilo|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||81920
kilo|qwen/qwen3.5-9b|Qwen3.5 9B|262144||40960
kilo|qwen/qwen3.5-flash|Qwen: Qwen 3.5 Flash|1000000||64000
kilo|qwen/qwen3.5-flash-02-23|Qwen: Qwen3.5-Flash|1000000||65536
kilo|qwen/qwen3.5-plus|Qwen: Qwen 3.5 Plus|1000000||64000
kilo|qwen/qwen3.5-plus-02-15|Qwen: Qwen3.5 Plus 2026-02-15|1000000||65536
kilo|qwen/qwen3.5-plus-20260420|Qwen: Qwen3.5 Plus 2026-04-20|1000000||65536
kilo|qwen/qwen3.6-27b|Qwen3.6 27B|262144||81920
kilo|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||235929
kilo|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
kilo|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||65536
kilo|qwen/qwen3.7-flash|Qwen3.7 Flash|1000000|991808|65536
kilo|qwen/qwen3.7-max|Qwen3.7 Max|1000000||131072
kilo|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||131072
kilo|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1000000||131072
kilo|qwen/qwen3.8-27b|Qwen3.8 27B|262144||235929
kilo|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
kilo|qwen/qwen3.8-max|Qwen: Qwen 3.8 Max|1000000||128000
kilo|qwen/qwen3.8-max-0902|Qwen3.8 Max 0902|1000000||131072
kilo|qwen/qwen3.8-max-prime|Qwen 3.8 Max Prime|1000000||131072
kilo|qwen/qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
kilo|qwen/qwen4-max|Qwen: Qwen4 Max|1000000||131072
kilo|recursive/flint-v1.0|Recursive: Flint|262144||262144
kilo|reflection/beam-1.0-501b-a23b|Reflection: Beam 1.0 501B A23B|1048576||943718
kilo|reflection/beam-free|Reflection: Beam 1.0 (Free)|1048576||131072
kilo|rekaai/reka-edge|Reka Edge|16384||14745
kilo|rekaai/reka-flash-3|Reka Flash 3|65536||58982
kilo|relace/relace-apply-3|Relace: Relace Apply 3|256000||128000
kilo|relace/relace-search|Relace: Relace Search|256000||128000
kilo|ricursiveai/ripple-65b-preview|Ricursive: Ripple 65B Preview|1048576||131072
kilo|sakana/fugu-max|Fugu Max|1000000||128000
kilo|sakana/fugu-ultra|Fugu Ultra|1000000||128000
kilo|sakana/fugu-ultra-v2|Fugu Ultra v2|1000000||128000
kilo|sakana/sakana-namazu|Sakana Namazu|262144||65536
kilo|sao10k/l3-lunaris-8b|Sao10K: Llama 3 8B Lunaris|8192||7372
kilo|sao10k/l3.1-euryale-70b|Sao10K: Llama 3.1 Euryale 70B v2.2|131072||16384
kilo|scaledown/extract|ScaleDown: Extract|1000000||900000
kilo|scaledown/scaledown-extract-1|ScaleDown: Extract-1|1000000||1000000
kilo|scaledown/scaledown-summarize-1|ScaleDown: Summarize-1|1000000||1000
kilo|scaledown/summarize|ScaleDown: Summarize|1000000||4000
kilo|stealth/glyph-cluster|Glyph Cluster|256000||256000
kilo|stepfun/step-3.7-flash|Step 3.7 Flash|256000|256000|230400
kilo|stepfun/step-5-preview|Step 5 Preview|1000000|1000000|64000
kilo|tencent/hy-mt2-1.8b|Hy-MT2-1.8B|8192||4096
kilo|tencent/hy-mt2-30b-a3b|Hy-MT2-30B-A3B|8192||4096
kilo|tencent/hy-mt2-7b|Hy-MT2-7B|8192||4096
kilo|tencent/hy-mt2-lite|Tencent: Tencent Hy-MT2-Lite|8000||4000
kilo|tencent/hy-mt2-plus|Tencent: Tencent Hy-MT2-Plus|8000||4000
kilo|tencent/hy-mt2-pro|Tencent: Tencent Hy-MT2-Pro|8000||4000
kilo|tencent/hy3|Hy3|262144|192000|128000
kilo|tencent/hy3-preview|Hy3 preview|262144||235929
kilo|tencent/hy4|Tencent: Hy4|1048576|983010|65536
kilo|tencent/hy4-flash|Tencent: Hy4 flash|1048576||65536
kilo|tencent/hy4-preview|Hy4 preview|1048576||64000
kilo|thedrummer/cydonia-24b-v4.1|TheDrummer: Cydonia 24B V4.1|131072||117964
kilo|thedrummer/skyfall-36b-v2|TheDrummer: Skyfall 36B V2|32768||29491
kilo|thedrummer/unslopnemo-12b|TheDrummer: UnslopNemo 12B|1024000||819200
kilo|thinkingmachines/inkling|Inkling|524288||471859
kilo|thinkingmachines/inkling-2-small|Thinking Machines: Inkling 2 Small|1048576||943718
kilo|thinkingmachines/inkling-small|Inkling Small|524288||262144
kilo|unbiased/pareto-26.10|Pareto 26.10|1048576||131072
kilo|unbiased/pareto-26.10-preview|Pareto 26.10 Preview|1048576||131072
kilo|unbiased/pareto-26.9|Pareto 26.9|262144||131072
kilo|undi95/remm-slerp-l2-13b|ReMM SLERP 13B|6144||5529
kilo|upstage/solar-mini4|Upstage: Solar Mini 4|524288||131072
kilo|upstage/solar-pro4|Upstage: Solar Pro 4|524288||131072
kilo|writer/palmyra-x5|Writer: Palmyra X5|1040000||8192
kilo|x-ai/grok-4.20|SpaceXAI: Grok 4.20|2000000||1800000
kilo|x-ai/grok-4.20-multi-agent|SpaceXAI: Grok 4.20 Multi-Agent|2000000||1800000
kilo|x-ai/grok-4.20-multi-agent-beta|SpaceXAI: Grok 4.20 Multi Agent Beta|2000000||2000000
kilo|x-ai/grok-4.20-non-reasoning|SpaceXAI: Grok 4.20 Non-Reasoning|2000000||2000000
kilo|x-ai/grok-4.20-non-reasoning-beta|SpaceXAI: Grok 4.20 Beta Non-Reasoning|2000000||2000000
kilo|x-ai/grok-4.20-reasoning|SpaceXAI: Grok 4.20 Reasoning|2000000||2000000
kilo|x-ai/grok-4.20-reasoning-beta|SpaceXAI: Grok 4.20 Beta Reasoning|2000000||2000000
kilo|x-ai/grok-4.3|Grok 4.3|1000000||900000
kilo|x-ai/grok-4.5|Grok 4.5|500000||450000
kilo|x-ai/grok-4.6|Grok 4.6|500000||450000
kilo|x-ai/grok-4.7|Grok 4.7|500000||450000
kilo|x-ai/grok-build-0.1|Grok Build 0.1|256000||230400
kilo|xiaomi/mimo-v2.5|MiMo-V2.5|1000000||65536
kilo|xiaomi/mimo-v2.5-pro|MiMo-V2.5-Pro|1024000||131072
kilo|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
kilo|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
kilo|xiaomi/mimo-v2.6-pro-ultraspeed|MiMo-V2.6-Pro-UltraSpeed|1048576||131072
kilo|z-ai/glm-4.5|GLM-4.5|131072||98304
kilo|z-ai/glm-4.5-air|GLM-4.5-Air|131072||98304
kilo|z-ai/glm-4.5v|GLM-4.5V|65536||16384
kilo|z-ai/glm-4.6|GLM-4.6|202752||131072
kilo|z-ai/glm-4.6v|GLM-4.6V|131072||32768
kilo|z-ai/glm-4.7|GLM-4.7|202752||131072
kilo|z-ai/glm-4.7-flash|GLM-4.7-Flash|131072||117964
kilo|z-ai/glm-4.7-flashx|Z.ai: GLM 4.7 FlashX|200000||128000
kilo|z-ai/glm-5|GLM-5|202752||131072
kilo|z-ai/glm-5-turbo|GLM-5-Turbo|202752||131072
kilo|z-ai/glm-5.1|GLM-5.1|202752||182476
kilo|z-ai/glm-5.2|GLM-5.2|1048576||943718
kilo|z-ai/glm-5.2-fast|Z.ai: GLM 5.2 Fast|1000000||128000
kilo|z-ai/glm-5.3|GLM-5.3|1048576||943718
kilo|z-ai/glm-5.3-fast|Z.ai: GLM 5.3 Fast|1048576||262144
kilo|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
kilo|z-ai/glm-5.3-flashx|Z.ai: GLM 5.3 FlashX|1048576||131072
kilo|z-ai/glm-5.3-flashx-legal|Z.ai: GLM 5.3 FlashX Legal|1048576||131072
kilo|z-ai/glm-5.3-prime|Z.ai: GLM 5.3 Prime|1000000||131072
kilo|z-ai/glm-5v-turbo|GLM-5V-Turbo|202752||131072
kilo|~anthropic/claude-fable-latest|Anthropic: Claude Fable Latest|1000000||128000
kilo|~anthropic/claude-haiku-latest|Anthropic: Claude Haiku Latest|1000000||128000
kilo|~anthropic/claude-opus-latest|Anthropic: Claude Opus Latest|1000000||128000
kilo|~anthropic/claude-sonnet-latest|Anthropic: Claude Sonnet Latest|1000000||128000
kilo|~deepseek/deepseek-flash-latest|DeepSeek: DeepSeek Flash Latest|1048576||943718
kilo|~deepseek/deepseek-pro-latest|DeepSeek: DeepSeek Pro Latest|1048576||393216
kilo|~deepseek/deepseek-v4-flash-latest|DeepSeek: DeepSeek V4 Flash Latest|1048576||943718
kilo|~google/gemini-flash-latest|Google: Gemini Flash Latest|1048576||943718
kilo|~google/gemini-pro-latest|Google: Gemini Pro Latest|1048576||943718
kilo|~moonshotai/kimi-latest|MoonshotAI: Kimi Latest|1048576||943718
kilo|~openai/gpt-astra-latest|OpenAI: GPT Astra Latest ( )|1050000||128000
kilo|~openai/gpt-luna-latest|OpenAI: GPT Luna Latest|1050000||128000
kilo|~openai/gpt-mini-latest|OpenAI: GPT Mini Latest|400000||128000
kilo|~openai/gpt-sol-latest|OpenAI: GPT Sol Latest|1050000||128000
kilo|~openai/gpt-terra-latest|OpenAI: GPT Terra Latest|1050000||128000
kilo|~unbiased/pareto-latest|Pareto Latest|1048576||131072
kilo|~x-ai/grok-latest|xAI: Grok Latest|500000||450000
kilo|~z-ai/glm-flash-latest|Z.ai: GLM Flash Latest|1048576||131072
kilo|~z-ai/glm-latest|Z.ai: GLM Latest|1048576||943718
kimi-code-plan-cn|k3|Kimi K3|1048576||1048576
kimi-code-plan-cn|k3-256k|Kimi K3-256K|262144||262144
kimi-code-plan-cn|k3.1-pro|Kimi K3.1 Pro|1048576||1048576
kimi-code-plan-cn|k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
kimi-code-plan-cn|kimi-for-coding|Kimi K2.8 Preview|1048576||32768
kimi-code-plan-cn|kimi-for-coding-highspeed|Kimi For Coding HighSpeed|262144||32768
kimi-code-plan-global|k3|Kimi K3|1048576||1048576
kimi-code-plan-global|k3-256k|Kimi K3-256K|262144||262144
kimi-code-plan-global|k3.1-pro|Kimi K3.1 Pro|1048576||1048576
kimi-code-plan-global|k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
kimi-code-plan-global|kimi-for-coding||1048576||32768
kimi-code-plan-global|kimi-for-coding-highspeed|Kimi For Coding HighSpeed|262144||32768
kitani|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
kitani|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
kitani|deepseek/deepseek-v4.1-flash-1017-thinking|DeepSeek V4.1 Flash 1017|1000000||384000
kitani|google/gemma-4-12b-it|Gemma 4 12B IT|8192||4096
kitani|meta-llama/llama-3.1-8b-instruct|Llama-3.1-8B-Instruct|8192||4096
kitani|mistralai/ministral-8b-2512|Ministral 3 8B 2512|8192||4096
kitani|mistralai/mistral-nemo-instruct-2407|Mistral Nemo|8192||4096
kitani|z-ai/glm-5.3|GLM-5.3|1000000||131072
kitani|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
klavo|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||128000
klavo|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||65536
klavo|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||65536
klavo|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||524288
klavo|openai/gpt-oss-120b|GPT OSS 120B|131072||117964
klavo|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|208192||8192
klavo|qwen/qwen3.8-27b|Qwen3.8 27B|1001536||65536
klavo|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
klavo|z-ai/glm-5.3|GLM-5.3|1048576||131072
klavo|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
klokintegration|Kloker||200000||50000
klokintegration|Kloker-Integration-Architect|Kloker Integration Architect|200000||50000
klokintegration|Kloker-Integration-Developer|Kloker Integration Developer|200000||50000
korouter|claude-fable-5|Claude Fable 5|1000000||128000
korouter|claude-fable-5.1|Claude Fable 5.1|1000000||128000
korouter|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
korouter|claude-opus-4-6|Claude Opus 4.6|1000000||128000
korouter|claude-opus-4-7|Claude Opus 4.7|1000000||128000
korouter|claude-opus-4-8|Claude Opus 4.8|1000000||128000
korouter|claude-opus-5|Claude Opus 5|1000000||128000
korouter|claude-opus-5-5|Claude Opus 5.5|1000000||128000
korouter|claude-sonnet-5|Claude Sonnet 5|1000000||128000
korouter|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
korouter|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
korouter|glm-5.3|GLM-5.3|1000000||131072
korouter|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
korouter|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
korouter|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
korouter|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
korouter|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
korouter|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
korouter|kimi-k3|Kimi K3|1048576||1048576
kosmik|qwen/qwen3.8-27b|Qwen3.8 27B|262144||32768
kuae-cloud-coding-plan|GLM-4.7||204800||131072
kunavo|claude-fable-5|Claude Fable 5|1000000||128000
kunavo|claude-fable-5-1|Claude Fable 5.1|1000000||128000
kunavo|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
kunavo|claude-opus-4-6|Claude Opus 4.6|1000000||128000
kunavo|claude-opus-4-7|Claude Opus 4.7|1000000||128000
kunavo|claude-opus-4-8|Claude Opus 4.8|1000000||128000
kunavo|claude-opus-5|Claude Opus 5|1000000||128000
kunavo|claude-opus-5-5|Claude Opus 5.5|1000000||128000
kunavo|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
kunavo|claude-sonnet-5|Claude Sonnet 5|1000000||128000
kunavo|gpt-5-5|GPT-5.5|1050000|922000|128000
kunavo|gpt-5-6-sol|GPT-5.6 Sol|1050000|922000|128000
kunavo|gpt-5-6-terra|GPT-5.6 Terra|1050000|922000|128000
kunavo|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
kunavo|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
kunavo|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
liquid|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
liquid|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
liquid|glm-5.3|GLM-5.3|1048576||131072
liquid|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
liquid|kimi-k3|Kimi K3|1048576||1048576
liquid|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
liquid|liquid.auto|Liquid Auto|10000000||1048576
liquid|qwen3.8-27b|Qwen3.8 27B|262144||32768
lithosai|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash 1017|1048576||384000
lithosai|deepseek-ai/DeepSeek-V4.1-Flash-fast|DeepSeek V4.1 Flash 1017 Fast|1048576||384000
lithosai|deepseek-ai/DeepSeek-V4.1-Flash-ultra|DeepSeek V4.1 Flash 1017 Ultra|1048576||384000
llmgateway|auto|Auto Route|128000||16384
llmgateway|beam-1.0-501b-a23b|Beam 1.0 501B A23B|1048576||131072
llmgateway|claude-fable-5|Claude Fable 5|1000000||128000
llmgateway|claude-fable-5-1|Claude Fable 5.1|1000000||128000
llmgateway|claude-fable-5-2|Claude Fable 5.2|1000000||128000
llmgateway|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
llmgateway|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
llmgateway|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
llmgateway|claude-opus-4-5-20251101|Claude Opus 4.5|200000||64000
llmgateway|claude-opus-4-6|Claude Opus 4.6|1000000||128000
llmgateway|claude-opus-4-7|Claude Opus 4.7|1000000||128000
llmgateway|claude-opus-4-8|Claude Opus 4.8|1000000||128000
llmgateway|claude-opus-5|Claude Opus 5|1000000||128000
llmgateway|claude-opus-5-5|Claude Opus 5.5|1000000||128000
llmgateway|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
llmgateway|claude-sonnet-4-5-20250929|Claude Sonnet 4.5|200000||64000
llmgateway|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
llmgateway|claude-sonnet-5|Claude Sonnet 5|1000000||1000000
llmgateway|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
llmgateway|codestral-2508|Codestral|256000||16384
llmgateway|custom|Custom Model|128000||16384
llmgateway|deepseek-v3.2|DeepSeek V3.2|163840||16384
llmgateway|deepseek-v4-flash|DeepSeek V4 Flash|1050000||384000
llmgateway|deepseek-v4-flash-0731||1050000||384000
llmgateway|deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1050000||384000
llmgateway|deepseek-v4-pro|DeepSeek V4 Pro|1050000||384000
llmgateway|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1050000||384000
llmgateway|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1050000||1050000
llmgateway|deepseek-v4.1-flash-cyber|DeepSeek V4.1 Flash Cyber|1040000||1040000
llmgateway|deepseek-v4.1-flash-latest||1050000||1050000
llmgateway|deepseek-v4.1-flash-uncensored|DeepSeek V4.1 Flash 1017 Uncensored (HeimdaLLM)|1048576||1048576
llmgateway|devstral-2512|Devstral 2|262144||262144
llmgateway|fugu-max|Fugu Max|1000000||1000000
llmgateway|fugu-ultra|Fugu Ultra|1000000||1000000
llmgateway|fugu-ultra-v2.0|Fugu Ultra v2.0|1000000||1000000
llmgateway|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
llmgateway|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
llmgateway|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
llmgateway|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
llmgateway|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
llmgateway|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
llmgateway|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
llmgateway|gemini-3.8-flash|Gemini 3.8 Flash|1048576||1048576
llmgateway|gemini-4-argon|Gemini 4 Argon|1048576||1048576
llmgateway|gemini-4-carbon|Gemini 4 Carbon|1048576||65536
llmgateway|gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
llmgateway|gemini-pro-latest|Gemini Pro Latest|1048576||65536
llmgateway|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||32768
llmgateway|gemma-4-31b-it|Gemma 4 31B IT|262144||32768
llmgateway|glm-4-32b-0414-128k|GLM-4 32B (0414-128k)|128000||16384
llmgateway|glm-4.5|GLM-4.5|128000||98304
llmgateway|glm-4.5-air|GLM-4.5-Air|128000||98304
llmgateway|glm-4.5-airx|GLM-4.5 AirX|128000||16384
llmgateway|glm-4.5-x|GLM-4.5 X|128000||16384
llmgateway|glm-4.5v|GLM-4.5V|128000||16384
llmgateway|glm-4.6|GLM-4.6|204800||131072
llmgateway|glm-4.6v|GLM-4.6V|131072||32768
llmgateway|glm-4.6v-flashx|GLM-4.6V FlashX|128000||16000
llmgateway|glm-4.7|GLM-4.7|204800||131072
llmgateway|glm-4.7-flashx|GLM-4.7-FlashX|200000||131072
llmgateway|glm-5|GLM-5|202800||131072
llmgateway|glm-5-turbo|GLM-5-Turbo|200000||131072
llmgateway|glm-5.1|GLM-5.1|204800||131072
llmgateway|glm-5.2|GLM-5.2|1048576||131072
llmgateway|glm-5.2-fast|GLM-5.2|1000000||131072
llmgateway|glm-5.3|GLM-5.3|1048576||131072
llmgateway|glm-5.3-fast|GLM-5.3|1000000||131072
llmgateway|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
llmgateway|glm-5.3-flashx|GLM-5.3 FlashX|1048576||1000000
llmgateway|glm-5v-turbo|GLM-5V-Turbo|200000||131072
llmgateway|gpt-4.1|GPT-4.1|1000000||32768
llmgateway|gpt-4.1-mini|GPT-4.1 mini|1000000||32768
llmgateway|gpt-4o|GPT-4o|128000||16384
llmgateway|gpt-4o-mini|GPT-4o mini|128000||16384
llmgateway|gpt-4o-mini-transcribe|GPT-4o Mini Transcribe|16000||16000
llmgateway|gpt-4o-transcribe|GPT-4o Transcribe|16000||16000
llmgateway|gpt-5|GPT-5|400000|272000|128000
llmgateway|gpt-5-mini|GPT-5 Mini|400000|272000|128000
llmgateway|gpt-5-nano|GPT-5 Nano|400000|272000|128000
llmgateway|gpt-5-pro|GPT-5 Pro|400000|272000|272000
llmgateway|gpt-5.1|GPT-5.1|400000|272000|128000
llmgateway|gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
llmgateway|gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
llmgateway|gpt-5.2|GPT-5.2|400000|272000|128000
llmgateway|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
llmgateway|gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
llmgateway|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
llmgateway|gpt-5.4|GPT-5.4|1050000|922000|128000
llmgateway|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
llmgateway|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
llmgateway|gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
llmgateway|gpt-5.5|GPT-5.5|1050000|922000|128000
llmgateway|gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
llmgateway|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
llmgateway|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
llmgateway|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
llmgateway|gpt-6-astra|GPT-6 Astra|1050000|922000|1050000
llmgateway|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
llmgateway|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
llmgateway|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
llmgateway|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
llmgateway|gpt-oss-120b|GPT OSS 120B|131072||32766
llmgateway|gpt-oss-20b|GPT OSS 20B|131072||32766
llmgateway|granite-4.2-8b|Granite 4.2 8B|131072||131072
llmgateway|grok-4|Grok 4|256000||256000
llmgateway|grok-4-1-fast-reasoning|Grok 4.1 Fast Reasoning|2000000||30000
llmgateway|grok-4-20-beta-0309-non-reasoning|Grok 4.20 (Non-Reasoning)|2000000||30000
llmgateway|grok-4-20-beta-0309-reasoning|Grok 4.20 (Reasoning)|2000000||30000
llmgateway|grok-4-20-non-reasoning|Grok 4.20 (Non-Reasoning)|2000000||30000
llmgateway|grok-4-20-reasoning|Grok 4.20 (Reasoning)|2000000||30000
llmgateway|grok-4-3|Grok 4.3|1000000||30000
llmgateway|grok-4-5|Grok 4.5|500000||500000
llmgateway|grok-4-6|Grok 4.6|500000||500000
llmgateway|grok-4-7|Grok 4.7|524288||500000
llmgateway|grok-build-0-1|Grok Build 0.1|256000||256000
llmgateway|hy-mt2-plus|Hy-MT2 Plus|8192||8192
llmgateway|hy3|Hy3|262144|192000|128000
llmgateway|hy4-preview|Hy4 preview|1048576||64000
llmgateway|kimi-k2|Kimi K2|256000||16384
llmgateway|kimi-k2.5|Kimi K2.5|262144||262144
llmgateway|kimi-k2.6|Kimi K2.6|262144||262144
llmgateway|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
llmgateway|kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed|262144||262144
llmgateway|kimi-k2.8-preview|Kimi K2.8 Preview|1000000||1000000
llmgateway|kimi-k3|Kimi K3|1048576||1048576
llmgateway|kimi-k3-fast|Kimi K3|1040384||1040384
llmgateway|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
llmgateway|kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
llmgateway|ling-3.0-flash|InclusionAI Ling 3.0 Flash|262144||262144
llmgateway|ling-3.0-flash-vl|Ling 3.0 Flash VL|131072||131072
llmgateway|llama-3.1-70b-instruct|Llama 3.1 70B Instruct|128000||2048
llmgateway|llama-3.2-11b-instruct|Llama 3.2 11B Instruct|128000||8192
llmgateway|llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|131072||4096
llmgateway|llama-4-maverick-17b-instruct|Llama 4 Maverick 17B Instruct|1048576||2048
llmgateway|llama-4-scout-17b-instruct|Llama 4 Scout 17B Instruct|131072||2048
llmgateway|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
llmgateway|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
llmgateway|mimo-v2.6-pro-ultraspeed|MiMo V2.6 Pro UltraSpeed|1000000||131072
llmgateway|minimax-m2|MiniMax-M2|196608||131072
llmgateway|minimax-m2.1|MiniMax-M2.1|204800||131072
llmgateway|minimax-m2.1-lightning|MiniMax M2.1 Lightning|196608||131072
llmgateway|minimax-m2.5|MiniMax-M2.5|228700||131072
llmgateway|minimax-m2.5-highspeed|MiniMax-M2.5-highspeed|204800||131072
llmgateway|minimax-m2.7|MiniMax-M2.7|204800||131072
llmgateway|minimax-m2.7-highspeed|MiniMax-M2.7-highspeed|204800||131072
llmgateway|minimax-m3|MiniMax-M3|1048576||512000
llmgateway|minimax-m3.1-flash|MiniMax-M3.1-Flash|1048576||512000
llmgateway|minimax-text-01|MiniMax Text 01|1000000||131072
llmgateway|ministral-14b-2512|Ministral 14B|262144||8192
llmgateway|ministral-3b-2512|Ministral 3B|131072||8192
llmgateway|ministral-8b-2512|Ministral 8B|262144||8192
llmgateway|mistral-large-2512|Mistral Large 3|262144||262144
llmgateway|mistral-large-4|Mistral Large 4|1000000||262144
llmgateway|mistral-large-latest|Mistral Large (latest)|128000||128000
llmgateway|mistral-medium-3-5|Mistral Medium 3.5|262144||262144
llmgateway|mistral-small-2506|Mistral Small 3.2|128000||16384
llmgateway|mistral-small-2603|Mistral Small 4|262144||256000
llmgateway|muse-ember-1.0|Muse Ember 1.0|1048576||524288
llmgateway|muse-glimmer-30b|Muse Glimmer 30B|131072||131072
llmgateway|muse-spark-1.1|Muse Spark 1.1|1048576||131072
llmgateway|muse-spark-1.2|Muse Spark 1.2|1048576||131072
llmgateway|muse-spark-1.2-contributor|Muse Spark 1.2 Contributor|1048576||1048576
llmgateway|muse-spark-1.3|Muse Spark 1.3|1048576||131072
llmgateway|muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||1048576
llmgateway|muse-spark-open|Muse Spark Open|1048576||131072
llmgateway|muse-wonder-1.0|Muse Wonder|1048576||131072
llmgateway|nemotron-3-ultra-550b|Nemotron 3 Ultra 550B A55B|1048576||128000
llmgateway|o3||200000||100000
llmgateway|qwen-flash|Qwen Flash|1000000||32768
llmgateway|qwen-max|Qwen Max|32768||8192
llmgateway|qwen-plus|Qwen Plus|131072||32768
llmgateway|qwen-plus-latest|Qwen Plus Latest|1000000||8192
llmgateway|qwen3-14b|Qwen3 14B|32768||32768
llmgateway|qwen3-30b-a3b|Qwen3 30B A3B|32768||16384
llmgateway|qwen3-32b|Qwen3 32B|40960||16384
llmgateway|qwen3-coder-flash|Qwen3 Coder Flash|997952||65536
llmgateway|qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|262144||8192
llmgateway|qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct|262144||8192
llmgateway|qwen3-vl-plus|Qwen3-VL Plus|262144||32768
llmgateway|qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
llmgateway|qwen3.5-27b|Qwen3.5 27B|262144||65536
llmgateway|qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
llmgateway|qwen3.5-9b|Qwen3.5 9B|262144||65536
llmgateway|qwen3.6-27b|Qwen3.6 27B|16384||16384
llmgateway|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
llmgateway|qwen3.6-flash|Qwen3.6 Flash|983616||65536
llmgateway|qwen3.6-plus|Qwen3.6 Plus|983616||65536
llmgateway|qwen3.7-flash|Qwen3.7 Flash|983616||983616
llmgateway|qwen3.7-max|Qwen3.7 Max|1000000||131072
llmgateway|qwen3.7-plus|Qwen3.7 Plus|983616||64000
llmgateway|qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1010000||131072
llmgateway|qwen3.8-27b|Qwen3.8 27B|1000000||32768
llmgateway|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
llmgateway|qwen3.8-max|Qwen3.8 Max Preview|1000000||1000000
llmgateway|qwen3.8-omni-flash|Qwen3.8 Omni Flash|983616||131072
llmgateway|qwen35-397b-a17b|Qwen3.5 397B-A17B|262144||65536
llmgateway|qwen4-max|Qwen4 Max|983616||262144
llmgateway|reka-edge-2603|Reka Edge 2603|16384||16384
llmgateway|sakana-namazu|Sakana Namazu|262144||65536
llmgateway|seed-2-0-code-preview-260328|Seed 2.0 Code Preview (260328)|262144||262144
llmgateway|seed-2-0-lite-260428|Seed 2.0 Lite (260428)|262144||262144
llmgateway|seed-2-0-mini-260428|Seed 2.0 Mini (260428)|262144||262144
llmgateway|seed-2-0-pro-260328|Seed 2.0 Pro (260328)|262144||262144
llmgateway|sonar|Sonar|130000||4096
llmgateway|step-3.7-flash|Step 3.7 Flash|262144||256000
llmgateway|step-5-preview|Step 5 Preview|1000000|1000000|1000000
llmgateway-providers|alibaba/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Alibaba Cloud)|1000000||393216
llmgateway-providers|alibaba/deepseek-v4-pro|DeepSeek V4 Pro (Alibaba Cloud)|1000000||393216
llmgateway-providers|alibaba/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Alibaba Cloud)|1000000||393216
llmgateway-providers|alibaba/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Alibaba Cloud)|1000000||393216
llmgateway-providers|alibaba/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (Alibaba Cloud)|1000000||393216
llmgateway-providers|alibaba/glm-5|GLM-5 (Alibaba Cloud)|202752||16384
llmgateway-providers|alibaba/glm-5.1|GLM-5.1 (Alibaba Cloud)|202752||131072
llmgateway-providers|alibaba/glm-5.2|GLM-5.2 (Alibaba Cloud)|1000000||131072
llmgateway-providers|alibaba/glm-5.3|GLM-5.3 (Alibaba Cloud)|1048576||131072
llmgateway-providers|alibaba/kimi-k2.5|Kimi K2.5 (Alibaba Cloud)|262144||98304
llmgateway-providers|alibaba/kimi-k2.7-code|Kimi K2.7 Code (Alibaba Cloud)|262144||262144
llmgateway-providers|alibaba/kimi-k3|Kimi K3 (Alibaba Cloud)|1048576||1048576
llmgateway-providers|alibaba/kimi-k3.1-pro|Kimi K3.1 Pro (Alibaba Cloud)|1048576||1048576
llmgateway-providers|alibaba/qwen-flash|Qwen Flash (Alibaba Cloud)|1000000||32000
llmgateway-providers|alibaba/qwen-max|Qwen Max (Alibaba Cloud)|32768||8192
llmgateway-providers|alibaba/qwen-plus|Qwen Plus (Alibaba Cloud)|131072||32000
llmgateway-providers|alibaba/qwen-plus-latest|Qwen Plus Latest (Alibaba Cloud)|1000000||32000
llmgateway-providers|alibaba/qwen3-coder-flash|Qwen3 Coder Flash (Alibaba Cloud)|997952||65536
llmgateway-providers|alibaba/qwen3-vl-plus|Qwen3 VL Plus (Alibaba Cloud)|262144||32768
llmgateway-providers|alibaba/qwen3.5-122b-a10b|Qwen3.5 122B A10B (Alibaba Cloud)|262144||65536
llmgateway-providers|alibaba/qwen3.5-27b|Qwen3.5 27B (Alibaba Cloud)|262144||65536
llmgateway-providers|alibaba/qwen3.5-35b-a3b|Qwen3.5 35B A3B (Alibaba Cloud)|262144||65536
llmgateway-providers|alibaba/qwen3.6-35b-a3b|Qwen3.6 35B A3B (Alibaba Cloud)|262144||65536
llmgateway-providers|alibaba/qwen3.6-flash|Qwen3.6 Flash (Alibaba Cloud)|983616||65536
llmgateway-providers|alibaba/qwen3.6-plus|Qwen3.6 Plus (Alibaba Cloud)|983616||65536
llmgateway-providers|alibaba/qwen3.7-flash|Qwen3.7 Flash (Alibaba Cloud)|983616||65536
llmgateway-providers|alibaba/qwen3.7-max|Qwen3.7 Max (Alibaba Cloud)|983616||65536
llmgateway-providers|alibaba/qwen3.7-plus|Qwen3.7 Plus (Alibaba Cloud)|983616||65536
llmgateway-providers|alibaba/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B (Alibaba Cloud)|983616||131072
llmgateway-providers|alibaba/qwen3.8-27b|Qwen3.8 27B (Alibaba Cloud)|983616||131072
llmgateway-providers|alibaba/qwen3.8-flash|Qwen3.8 Flash (Alibaba Cloud)|983616||131072
llmgateway-providers|alibaba/qwen3.8-max|Qwen3.8 Max (Alibaba Cloud)|983616||131072
llmgateway-providers|alibaba/qwen3.8-omni-flash|Qwen3.8 Omni Flash (Alibaba Cloud)|983616||131072
llmgateway-providers|alibaba/qwen35-397b-a17b|Qwen3.5 397B A17B (Alibaba Cloud)|262144||65536
llmgateway-providers|alibaba/qwen4-max|Qwen4 Max (Alibaba Cloud)|983616||131072
llmgateway-providers|anthropic/claude-fable-5|Claude Fable 5 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-fable-5-1|Claude Fable 5.1 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-fable-5-2|Claude Fable 5.2 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-haiku-4-5|Claude Haiku 4.5 (Anthropic)|200000||64000
llmgateway-providers|anthropic/claude-haiku-4-5-20251001|Claude Haiku 4.5 (2025-10-01) (Anthropic)|200000||64000
llmgateway-providers|anthropic/claude-haiku-5-5|Claude Haiku 5.5 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-opus-4-5-20251101|Claude Opus 4.5 (Anthropic)|200000||32000
llmgateway-providers|anthropic/claude-opus-4-6|Claude Opus 4.6 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-opus-4-7|Claude Opus 4.7 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-opus-4-8|Claude Opus 4.8 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-opus-5|Claude Opus 5 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-opus-5-5|Claude Opus 5.5 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-sonnet-4-5|Claude Sonnet 4.5 (Anthropic)|200000||64000
llmgateway-providers|anthropic/claude-sonnet-4-5-20250929|Claude Sonnet 4.5 (2025-09-29) (Anthropic)|200000||64000
llmgateway-providers|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6 (Anthropic)|1000000||64000
llmgateway-providers|anthropic/claude-sonnet-5|Claude Sonnet 5 (Anthropic)|1000000||128000
llmgateway-providers|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5 (Anthropic)|1000000||128000
llmgateway-providers|aws-bedrock/claude-fable-5|Claude Fable 5 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-fable-5-1|Claude Fable 5.1 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-fable-5-2|Claude Fable 5.2 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-haiku-4-5|Claude Haiku 4.5 (AWS Bedrock)|200000||64000
llmgateway-providers|aws-bedrock/claude-haiku-4-5-20251001|Claude Haiku 4.5 (2025-10-01) (AWS Bedrock)|200000||64000
llmgateway-providers|aws-bedrock/claude-haiku-5-5|Claude Haiku 5.5 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-opus-4-5-20251101|Claude Opus 4.5 (AWS Bedrock)|200000||32000
llmgateway-providers|aws-bedrock/claude-opus-4-6|Claude Opus 4.6 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-opus-4-7|Claude Opus 4.7 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-opus-4-8|Claude Opus 4.8 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-opus-5|Claude Opus 5 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-opus-5-5|Claude Opus 5.5 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-sonnet-4-5|Claude Sonnet 4.5 (AWS Bedrock)|200000||8192
llmgateway-providers|aws-bedrock/claude-sonnet-4-5-20250929|Claude Sonnet 4.5 (2025-09-29) (AWS Bedrock)|200000||8192
llmgateway-providers|aws-bedrock/claude-sonnet-4-6|Claude Sonnet 4.6 (AWS Bedrock)|1000000||64000
llmgateway-providers|aws-bedrock/claude-sonnet-5|Claude Sonnet 5 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/claude-sonnet-5-5|Claude Sonnet 5.5 (AWS Bedrock)|1000000||128000
llmgateway-providers|aws-bedrock/grok-4-3|Grok 4.3 (AWS Bedrock)|1000000||131072
llmgateway-providers|aws-bedrock/grok-4-6|Grok 4.6 (AWS Bedrock)|500000||500000
llmgateway-providers|aws-bedrock/grok-4-7|Grok 4.7 (AWS Bedrock)|524288||524288
llmgateway-providers|aws-bedrock/kimi-k3|Kimi K3 (AWS Bedrock)|1048576||1048576
llmgateway-providers|aws-bedrock/llama-3.1-70b-instruct|Llama 3.1 70B Instruct (AWS Bedrock)|128000||2048
llmgateway-providers|aws-bedrock/llama-4-maverick-17b-instruct|Llama 4 Maverick 17B Instruct (AWS Bedrock)|8192||2048
llmgateway-providers|aws-bedrock/llama-4-scout-17b-instruct|Llama 4 Scout 17B Instruct (AWS Bedrock)|8192||2048
llmgateway-providers|aws-mantle/gpt-5.6-luna|GPT-5.6 Luna (AWS Mantle)|921600||128000
llmgateway-providers|aws-mantle/gpt-5.6-sol|GPT-5.6 Sol (AWS Mantle)|921600||128000
llmgateway-providers|aws-mantle/gpt-5.6-terra|GPT-5.6 Terra (AWS Mantle)|921600||128000
llmgateway-providers|aws-mantle/gpt-6-astra|GPT-6 Astra (AWS Mantle)|1050000|922000|128000
llmgateway-providers|aws-mantle/gpt-6-luna|GPT-6 Luna (AWS Mantle)|921600||128000
llmgateway-providers|aws-mantle/gpt-6-sol|GPT-6 Sol (AWS Mantle)|921600||128000
llmgateway-providers|aws-mantle/gpt-6.1-sol|GPT-6.1 Sol (AWS Mantle)|921600||128000
llmgateway-providers|aws-mantle/gpt-6.1-terra|GPT-6.1 Terra (AWS Mantle)|921600||128000
llmgateway-providers|azure-anthropic/claude-fable-5|Claude Fable 5 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-fable-5-1|Claude Fable 5.1 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-opus-4-6|Claude Opus 4.6 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-opus-4-7|Claude Opus 4.7 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-opus-4-8|Claude Opus 4.8 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-opus-5|Claude Opus 5 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-opus-5-5|Claude Opus 5.5 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-sonnet-5|Claude Sonnet 5 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure-anthropic/claude-sonnet-5-5|Claude Sonnet 5.5 (Azure Anthropic)|1000000||128000
llmgateway-providers|azure/gpt-4.1|GPT-4.1 (Azure)|1000000||32768
llmgateway-providers|azure/gpt-4.1-mini|GPT-4.1 Mini (Azure)|1000000||32768
llmgateway-providers|azure/gpt-4o|GPT-4o (Azure)|128000||16384
llmgateway-providers|azure/gpt-4o-mini|GPT-4o Mini (Azure)|128000||16384
llmgateway-providers|azure/gpt-4o-mini-transcribe|GPT-4o Mini Transcribe (Azure)|16000||2000
llmgateway-providers|azure/gpt-4o-transcribe|GPT-4o Transcribe (Azure)|16000||2000
llmgateway-providers|azure/gpt-5|GPT-5 (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5-mini|GPT-5 Mini (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5-nano|GPT-5 Nano (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5-pro|GPT-5 Pro (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.1|GPT-5.1 (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.1-codex|GPT-5.1 Codex (Azure)|400000|272000|272000
llmgateway-providers|azure/gpt-5.1-codex-mini|GPT-5.1 Codex mini (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.2|GPT-5.2 (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.2-codex|GPT-5.2 Codex (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.3-codex|GPT-5.3 Codex (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.4|GPT-5.4 (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-5.4-mini|GPT-5.4 Mini (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.4-nano|GPT-5.4 Nano (Azure)|400000|272000|128000
llmgateway-providers|azure/gpt-5.4-pro|GPT-5.4 Pro (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-5.5|GPT-5.5 (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-5.6-luna|GPT-5.6 Luna (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-5.6-sol|GPT-5.6 Sol (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-5.6-terra|GPT-5.6 Terra (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-6-astra|GPT-6 Astra (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-6-luna|GPT-6 Luna (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-6-sol|GPT-6 Sol (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-6.1-sol|GPT-6.1 Sol (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-6.1-terra|GPT-6.1 Terra (Azure)|1050000|922000|128000
llmgateway-providers|azure/gpt-oss-120b|GPT OSS 120B (Azure)|131072||32768
llmgateway-providers|azure/grok-4-1-fast-reasoning|Grok 4.1 Fast Reasoning (Azure)|128000||128000
llmgateway-providers|azure/grok-4-3|Grok 4.3 (Azure)|200000||8192
llmgateway-providers|baidu/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Baidu)|1048576||131072
llmgateway-providers|baidu/deepseek-v4-pro|DeepSeek V4 Pro (Baidu)|1048576||131072
llmgateway-providers|baidu/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Baidu)|1048576||393216
llmgateway-providers|baidu/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Baidu)|1048576||393216
llmgateway-providers|baidu/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (Baidu)|1048576||393216
llmgateway-providers|baidu/glm-5.1|GLM-5.1 (Baidu)|202752||131072
llmgateway-providers|baidu/glm-5.2|GLM-5.2 (Baidu)|1048576||131072
llmgateway-providers|baidu/glm-5.3|GLM-5.3 (Baidu)|1048576||131072
llmgateway-providers|baidu/glm-5.3-flash|GLM-5.3 Flash (Baidu)|1048576||131072
llmgateway-providers|baidu/kimi-k3|Kimi K3 (Baidu)|1048576||1048576
llmgateway-providers|bytedance/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (ByteDance)|1048576||393216
llmgateway-providers|bytedance/deepseek-v4-pro|DeepSeek V4 Pro (ByteDance)|1048576||393216
llmgateway-providers|bytedance/glm-5.2|GLM-5.2 (ByteDance)|1024000||128000
llmgateway-providers|bytedance/seed-2-0-code-preview-260328|Seed 2.0 Code Preview (260328) (ByteDance)|262144||131072
llmgateway-providers|bytedance/seed-2-0-lite-260428|Seed 2.0 Lite (260428) (ByteDance)|262144||131072
llmgateway-providers|bytedance/seed-2-0-mini-260428|Seed 2.0 Mini (260428) (ByteDance)|262144||131072
llmgateway-providers|bytedance/seed-2-0-pro-260328|Seed 2.0 Pro (260328) (ByteDance)|262144||131072
llmgateway-providers|canopywave/deepseek-v4-flash-0731|deepseek-v4-flash-0731 (CanopyWave)|1000000||384000
llmgateway-providers|canopywave/glm-5.2|GLM-5.2 (CanopyWave)|200000||32768
llmgateway-providers|canopywave/glm-5.3-flash|GLM-5.3 Flash (CanopyWave)|1000000||131072
llmgateway-providers|canopywave/kimi-k2.6|Kimi K2.6 (CanopyWave)|262144||32768
llmgateway-providers|canopywave/kimi-k3|Kimi K3 (CanopyWave)|1048576||1048576
llmgateway-providers|canopywave/minimax-m3.1-flash|MiniMax M3.1 Flash (CanopyWave)|1000000||131072
llmgateway-providers|canopywave/qwen3.8-flash|Qwen3.8 Flash (CanopyWave)|1000000||131072
llmgateway-providers|cerebras/gpt-oss-120b|GPT OSS 120B (Cerebras)|131072||32768
llmgateway-providers|cloudflare/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Cloudflare)|1048576||393216
llmgateway-providers|cloudflare/deepseek-v4-pro|DeepSeek V4 Pro (Cloudflare)|1048576||393216
llmgateway-providers|cloudflare/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Cloudflare)|1048576||393216
llmgateway-providers|cloudflare/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (Cloudflare)|1048576||393216
llmgateway-providers|cloudflare/glm-5.3|GLM-5.3 (Cloudflare)|1048576||131072
llmgateway-providers|cloudflare/glm-5.3-flash|GLM-5.3 Flash (Cloudflare)|1048576||131072
llmgateway-providers|consensusprotocol/deepseek-v4-flash|DeepSeek V4 Flash (Consensus Protocol)|1000000||384000
llmgateway-providers|consensusprotocol/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Consensus Protocol)|1048576||384000
llmgateway-providers|consensusprotocol/deepseek-v4.1-flash-uncensored|DeepSeek V4.1 Flash 1017 Uncensored (HeimdaLLM) (consensusprotocol)|1048576||1048576
llmgateway-providers|consensusprotocol/gemma-4-31b-it|Gemma 4 31B IT (Consensus Protocol)|262144||32768
llmgateway-providers|consensusprotocol/glm-5.3-flash|GLM-5.3 Flash (Consensus Protocol)|1048576||131072
llmgateway-providers|consensusprotocol/gpt-oss-20b|GPT OSS 20B (Consensus Protocol)|128000||128000
llmgateway-providers|consensusprotocol/qwen3.8-27b|Qwen3.8 27B (consensusprotocol)|262000||32768
llmgateway-providers|deepinfra/deepseek-v3.2|DeepSeek V3.2 (DeepInfra)|160000||65536
llmgateway-providers|deepinfra/deepseek-v4-flash|DeepSeek V4 Flash (DeepInfra)|1000000||393216
llmgateway-providers|deepinfra/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (DeepInfra)|1000000||393216
llmgateway-providers|deepinfra/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp (DeepInfra)|1048576||262144
llmgateway-providers|deepinfra/deepseek-v4-pro|DeepSeek V4 Pro (DeepInfra)|1048576||64000
llmgateway-providers|deepinfra/deepseek-v4.1-flash|DeepSeek V4.1 Flash (DeepInfra)|1048576||393216
llmgateway-providers|deepinfra/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (DeepInfra)|1048576||393216
llmgateway-providers|deepinfra/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (DeepInfra)|1048576||393216
llmgateway-providers|deepinfra/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT (DeepInfra)|262144||32768
llmgateway-providers|deepinfra/gemma-4-31b-it|Gemma 4 31B IT (DeepInfra)|262144||32768
llmgateway-providers|deepinfra/glm-5.3-flash|GLM-5.3 Flash (DeepInfra)|1048576||131072
llmgateway-providers|deepinfra/granite-4.2-8b|Granite 4.2 8B (DeepInfra)|131072||117964
llmgateway-providers|deepinfra/hy4-preview|Hy4 Preview (DeepInfra)|1048576||131072
llmgateway-providers|deepinfra/ling-3.0-flash|InclusionAI Ling 3.0 Flash (DeepInfra)|262144||32768
llmgateway-providers|deepinfra/ling-3.0-flash-vl|Ling 3.0 Flash VL (DeepInfra)|131072||32768
llmgateway-providers|deepinfra/mimo-v2.6-flash|MiMo V2.6 Flash (DeepInfra)|1048576||65536
llmgateway-providers|deepinfra/mimo-v2.6-pro|MiMo V2.6 Pro (DeepInfra)|1048576||65536
llmgateway-providers|deepinfra/minimax-m3|MiniMax M3 (DeepInfra)|524288||524288
llmgateway-providers|deepinfra/muse-glimmer-30b|Muse Glimmer 30B (DeepInfra)|131072||16384
llmgateway-providers|deepinfra/nemotron-3-ultra-550b|Nemotron 3 Ultra 550B (DeepInfra)|262144||262144
llmgateway-providers|deepinfra/qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct (DeepInfra)|262144||32768
llmgateway-providers|deepinfra/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct (DeepInfra)|262144||32768
llmgateway-providers|deepinfra/qwen3.5-9b|Qwen3.5 9B (DeepInfra)|262144||32768
llmgateway-providers|deepseek/deepseek-v4-pro|DeepSeek V4 Pro (DeepSeek)|1050000||393216
llmgateway-providers|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (DeepSeek)|1050000||393216
llmgateway-providers|deepseek/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (DeepSeek)|1050000||393216
llmgateway-providers|entrim/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (entrim)|1048576||384000
llmgateway-providers|entrim/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (entrim)|1048576||1048576
llmgateway-providers|entrim/glm-5.3|GLM-5.3 (entrim)|1048576||131072
llmgateway-providers|entrim/glm-5.3-flash|GLM-5.3 Flash (entrim)|1048576||131072
llmgateway-providers|fireworks/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Fireworks AI)|1048576||393216
llmgateway-providers|fireworks/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Fireworks AI)|1048576||393216
llmgateway-providers|fireworks/deepseek-v4.1-flash-latest|DeepSeek V4.1 Flash Latest (Fireworks AI)|1048576||393216
llmgateway-providers|fireworks/glm-5.3|GLM-5.3 (Fireworks AI)|1048576||131072
llmgateway-providers|fireworks/glm-5.3-flash|GLM-5.3 Flash (Fireworks AI)|1048576||131072
llmgateway-providers|fireworks/kimi-k3|Kimi K3 (Fireworks AI)|1040384||1040384
llmgateway-providers|fireworks/kimi-k3-fast|Kimi K3 Fast (Fireworks AI)|1040384||1040384
llmgateway-providers|fireworks/kimi-k3.1-pro|Kimi K3.1 Pro (Fireworks AI)|1040384||1040384
llmgateway-providers|fireworks/muse-spark-open|Muse Spark Open (Fireworks AI)|1048576||943718
llmgateway-providers|flexai/deepseek-v4-flash|DeepSeek V4 Flash (flexai)|1048576||384000
llmgateway-providers|flexai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (flexai)|1048576||384000
llmgateway-providers|flexai/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (flexai)|1048576||1048576
llmgateway-providers|flexai/glm-5.2|GLM-5.2 (flexai)|1048576||131072
llmgateway-providers|flexai/glm-5.3-flash|GLM-5.3 Flash (flexai)|1048576||131072
llmgateway-providers|flexai/gpt-oss-120b|GPT OSS 120B (flexai)|131072||131072
llmgateway-providers|flexai/mimo-v2.6-flash|MiMo V2.6 Flash (flexai)|1048576||131072
llmgateway-providers|flexai/minimax-m3.1-flash|MiniMax M3.1 Flash (flexai)|1048576||512000
llmgateway-providers|google-ai-studio/gemini-3-flash-preview|Gemini 3 Flash (Preview) (Google AI Studio)|1048576||65535
llmgateway-providers|google-ai-studio/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite (Google AI Studio)|1048576||65536
llmgateway-providers|google-ai-studio/gemini-3.1-pro-preview|Gemini 3.1 Pro (Preview) (Google AI Studio)|1048576||65536
llmgateway-providers|google-ai-studio/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite (Google AI Studio)|1048576||65536
llmgateway-providers|google-ai-studio/gemini-3.6-flash|Gemini 3.6 Flash (Google AI Studio)|1048576||65536
llmgateway-providers|google-ai-studio/gemini-3.8-flash|Gemini 3.8 Flash (Google AI Studio)|1048576||65536
llmgateway-providers|google-ai-studio/gemini-4-argon|Gemini 4 Argon (Google AI Studio)|1048576||1048576
llmgateway-providers|google-ai-studio/gemini-4-carbon|Gemini 4 Carbon (Google AI Studio)|1048576||1048576
llmgateway-providers|google-ai-studio/gemini-4-hydrogen|Gemini 4 Hydrogen (Google AI Studio)|1048576||65536
llmgateway-providers|google-ai-studio/gemini-pro-latest|Gemini Pro Latest (Google AI Studio)|1048576||65536
llmgateway-providers|google-vertex/gemini-3-flash-preview|Gemini 3 Flash (Preview) (Google Vertex AI)|1048576||65535
llmgateway-providers|google-vertex/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-3.1-pro-preview|Gemini 3.1 Pro (Preview) (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-3.5-flash|Gemini 3.5 Flash (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-3.6-flash|Gemini 3.6 Flash (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-3.7-flash|Gemini 3.7 Flash (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-3.8-flash|Gemini 3.8 Flash (Google Vertex AI)|1048576||65536
llmgateway-providers|google-vertex/gemini-4-argon|Gemini 4 Argon (Google Vertex AI)|1048576||1048576
llmgateway-providers|google-vertex/gemini-4-carbon|Gemini 4 Carbon (Google Vertex AI)|1048576||1048576
llmgateway-providers|google-vertex/gemini-4-hydrogen|Gemini 4 Hydrogen (Google Vertex AI)|1048576||65536
llmgateway-providers|greenference/glm-5.3-flash|GLM-5.3 Flash (greenference)|1048576||131072
llmgateway-providers|greenference/qwen3-14b|Qwen3 14B (greenference)|16384||8192
llmgateway-providers|greenference/qwen3-30b-a3b|Qwen3 30B A3B (greenference)|8192||4096
llmgateway-providers|greenference/qwen3.6-27b|Qwen3.6 27B (greenference)|16384||8192
llmgateway-providers|groq/gpt-oss-120b|GPT OSS 120B (Groq)|131072||32766
llmgateway-providers|groq/gpt-oss-20b|GPT OSS 20B (Groq)|131072||32766
llmgateway-providers|inference.net/deepseek-v4-flash|DeepSeek V4 Flash (Inference.net)|1000000||384000
llmgateway-providers|inference.net/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Inference.net)|1040000||393216
llmgateway-providers|inference.net/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Inference.net)|262144||131072
llmgateway-providers|inference.net/deepseek-v4.1-flash-cyber|DeepSeek V4.1 Flash Cyber (Inference.net)|1040000||393216
llmgateway-providers|inference.net/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (Inference.net)|262144||131072
llmgateway-providers|inference.net/glm-5.3|GLM-5.3 (Inference.net)|1048576||131072
llmgateway-providers|inference.net/glm-5.3-flash|GLM-5.3 Flash (Inference.net)|1048576||128000
llmgateway-providers|inference.net/kimi-k3.1-pro|Kimi K3.1 Pro (Inference.net)|1048576||1048576
llmgateway-providers|inference.net/llama-3.2-11b-instruct|Llama 3.2 11B Instruct (Inference.net)|128000||128000
llmgateway-providers|inference.net/minimax-m3.1-flash|MiniMax M3.1 Flash (Inference.net)|1000000||524288
llmgateway-providers|luminal/deepseek-v4.1-flash|DeepSeek V4.1 Flash (luminal)|1000000||384000
llmgateway-providers|meta-contributor/muse-spark-1.2-contributor|Muse Spark 1.2 Contributor (Meta Contributor)|1048576||131072
llmgateway-providers|meta-contributor/muse-spark-1.3-contributor|Muse Spark 1.3 Contributor (Meta Contributor)|1048576||1048576
llmgateway-providers|meta/muse-ember-1.0|Muse Ember 1.0 (Meta)|1048576||524288
llmgateway-providers|meta/muse-spark-1.1|Muse Spark 1.1 (Meta)|1048576||131072
llmgateway-providers|meta/muse-spark-1.2|Muse Spark 1.2 (Meta)|1048576||131072
llmgateway-providers|meta/muse-spark-1.3|Muse Spark 1.3 (Meta)|1048576||1048576
llmgateway-providers|meta/muse-wonder-1.0|Muse Wonder 1.0 (Meta)|1048576||1048576
llmgateway-providers|minimax/minimax-m2|MiniMax M2 (MiniMax)|196608||131072
llmgateway-providers|minimax/minimax-m2.1|MiniMax M2.1 (MiniMax)|196608||131072
llmgateway-providers|minimax/minimax-m2.1-lightning|MiniMax M2.1 Lightning (MiniMax)|196608||131072
llmgateway-providers|minimax/minimax-m2.5|MiniMax M2.5 (MiniMax)|204800||131100
llmgateway-providers|minimax/minimax-m2.5-highspeed|MiniMax M2.5 Highspeed (MiniMax)|204800||131100
llmgateway-providers|minimax/minimax-m2.7|MiniMax M2.7 (MiniMax)|204800||131100
llmgateway-providers|minimax/minimax-m2.7-highspeed|MiniMax M2.7 Highspeed (MiniMax)|204800||131100
llmgateway-providers|minimax/minimax-m3|MiniMax M3 (MiniMax)|512000||131072
llmgateway-providers|minimax/minimax-m3.1-flash|MiniMax M3.1 Flash (MiniMax)|1048576||524288
llmgateway-providers|minimax/minimax-text-01|MiniMax Text 01 (MiniMax)|1000000||131072
llmgateway-providers|mistral/codestral-2508|Codestral (Mistral AI)|256000||256000
llmgateway-providers|mistral/devstral-2512|Devstral 2 (Mistral AI)|262144||262144
llmgateway-providers|mistral/glm-5.3|GLM-5.3 (Mistral AI)|1048576||131072
llmgateway-providers|mistral/ministral-14b-2512|Ministral 14B (Mistral AI)|262144||262144
llmgateway-providers|mistral/ministral-3b-2512|Ministral 3B (Mistral AI)|131072||131072
llmgateway-providers|mistral/ministral-8b-2512|Ministral 8B (Mistral AI)|262144||262144
llmgateway-providers|mistral/mistral-large-2512|Mistral Large 3 (Mistral AI)|262144||262144
llmgateway-providers|mistral/mistral-large-4|Mistral Large 4 (Mistral AI)|1000000||262144
llmgateway-providers|mistral/mistral-large-latest|Mistral Large Latest (Mistral AI)|128000||128000
llmgateway-providers|mistral/mistral-medium-3-5|Mistral Medium 3.5 (Mistral AI)|262144||262144
llmgateway-providers|mistral/mistral-small-2506|Mistral Small 3.2 (Mistral AI)|128000||16384
llmgateway-providers|mistral/mistral-small-2603|Mistral Small 4 (Mistral AI)|262144||256000
llmgateway-providers|moonshot/kimi-k2.5|Kimi K2.5 (Moonshot AI)|262144||32768
llmgateway-providers|moonshot/kimi-k2.6|Kimi K2.6 (Moonshot AI)|262144||262144
llmgateway-providers|moonshot/kimi-k2.7-code|Kimi K2.7 Code (Moonshot AI)|262144||262144
llmgateway-providers|moonshot/kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed (Moonshot AI)|262144||262144
llmgateway-providers|moonshot/kimi-k3|Kimi K3 (Moonshot AI)|1048576||1048576
llmgateway-providers|moonshot/kimi-k3.1-pro|Kimi K3.1 Pro (Moonshot AI)|1048576||1048576
llmgateway-providers|moonshot/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed (Moonshot AI)|1048576||1048576
llmgateway-providers|nebius/minimax-m3.1-flash|MiniMax M3.1 Flash (Nebius AI)|1048576||1048576
llmgateway-providers|novita/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (NovitaAI)|1050000||393216
llmgateway-providers|novita/deepseek-v4.1-flash|DeepSeek V4.1 Flash (NovitaAI)|1048576||393216
llmgateway-providers|novita/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (NovitaAI)|1048576||393216
llmgateway-providers|novita/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (NovitaAI)|1048576||393216
llmgateway-providers|novita/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT (NovitaAI)|262144||32768
llmgateway-providers|novita/gemma-4-31b-it|Gemma 4 31B IT (NovitaAI)|262144||32768
llmgateway-providers|novita/glm-4.5v|GLM-4.5V (NovitaAI)|65536||16000
llmgateway-providers|novita/glm-4.6|GLM-4.6 (NovitaAI)|204800||131072
llmgateway-providers|novita/glm-4.6v|GLM-4.6V (NovitaAI)|131072||16000
llmgateway-providers|novita/glm-4.7|GLM-4.7 (NovitaAI)|204800||128000
llmgateway-providers|novita/glm-5|GLM-5 (NovitaAI)|202800||131072
llmgateway-providers|novita/glm-5.1|GLM-5.1 (NovitaAI)|204800||131072
llmgateway-providers|novita/glm-5.2|GLM-5.2 (NovitaAI)|1048576||131072
llmgateway-providers|novita/glm-5.3|GLM-5.3 (NovitaAI)|1048576||131072
llmgateway-providers|novita/glm-5.3-flash|GLM-5.3 Flash (NovitaAI)|1048576||131072
llmgateway-providers|novita/hy3|Hy3 (NovitaAI)|262144|192000|262144
llmgateway-providers|novita/kimi-k2|Kimi K2 (NovitaAI)|131072||131072
llmgateway-providers|novita/kimi-k2.6|Kimi K2.6 (NovitaAI)|262144||262144
llmgateway-providers|novita/kimi-k2.7-code|Kimi K2.7 Code (NovitaAI)|262144||262144
llmgateway-providers|novita/kimi-k3|Kimi K3 (NovitaAI)|1048576||1048576
llmgateway-providers|novita/ling-3.0-flash|InclusionAI Ling 3.0 Flash (NovitaAI)|262144||32768
llmgateway-providers|novita/llama-3.3-70b-instruct|Llama 3.3 70B Instruct (NovitaAI)|131072||120000
llmgateway-providers|novita/llama-4-maverick-17b-instruct|Llama 4 Maverick 17B Instruct (NovitaAI)|1048576||8192
llmgateway-providers|novita/llama-4-scout-17b-instruct|Llama 4 Scout 17B Instruct (NovitaAI)|131072||131072
llmgateway-providers|novita/minimax-m2.5|MiniMax M2.5 (NovitaAI)|204800||131100
llmgateway-providers|novita/minimax-m2.7|MiniMax M2.7 (NovitaAI)|204800||131100
llmgateway-providers|novita/minimax-m3|MiniMax M3 (NovitaAI)|1000000||131072
llmgateway-providers|novita/minimax-m3.1-flash|MiniMax M3.1 Flash (NovitaAI)|1000000||524288
llmgateway-providers|novita/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct (NovitaAI)|131072||32768
llmgateway-providers|novita/qwen3.5-122b-a10b|Qwen3.5 122B A10B (NovitaAI)|262144||65536
llmgateway-providers|novita/qwen3.6-35b-a3b|Qwen3.6 35B A3B (NovitaAI)|262144||64000
llmgateway-providers|novita/qwen3.7-max|Qwen3.7 Max (NovitaAI)|1000000||65536
llmgateway-providers|novita/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B (NovitaAI)|1000000||131072
llmgateway-providers|novita/qwen3.8-27b|Qwen3.8 27B (NovitaAI)|1000000||131072
llmgateway-providers|novita/qwen3.8-flash|Qwen3.8 Flash (NovitaAI)|1000000||131072
llmgateway-providers|novita/qwen3.8-max|Qwen3.8 Max (NovitaAI)|1000000||131072
llmgateway-providers|novita/qwen35-397b-a17b|Qwen3.5 397B A17B (NovitaAI)|262144||64000
llmgateway-providers|novita/step-3.7-flash|Step 3.7 Flash (NovitaAI)|262144||256000
llmgateway-providers|openai/gpt-4.1|GPT-4.1 (OpenAI)|1000000||32768
llmgateway-providers|openai/gpt-4.1-mini|GPT-4.1 Mini (OpenAI)|1000000||32768
llmgateway-providers|openai/gpt-4o|GPT-4o (OpenAI)|128000||16384
llmgateway-providers|openai/gpt-4o-mini|GPT-4o Mini (OpenAI)|128000||16384
llmgateway-providers|openai/gpt-4o-mini-transcribe|GPT-4o Mini Transcribe (OpenAI)|16000||2000
llmgateway-providers|openai/gpt-4o-transcribe|GPT-4o Transcribe (OpenAI)|16000||2000
llmgateway-providers|openai/gpt-5|GPT-5 (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5-mini|GPT-5 Mini (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5-nano|GPT-5 Nano (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5-pro|GPT-5 Pro (OpenAI)|400000|272000|272000
llmgateway-providers|openai/gpt-5.1|GPT-5.1 (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5.2|GPT-5.2 (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5.2-pro|GPT-5.2 Pro (OpenAI)|400000|272000|272000
llmgateway-providers|openai/gpt-5.3-codex|GPT-5.3 Codex (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5.4|GPT-5.4 (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-5.4-mini|GPT-5.4 Mini (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5.4-nano|GPT-5.4 Nano (OpenAI)|400000|272000|128000
llmgateway-providers|openai/gpt-5.4-pro|GPT-5.4 Pro (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-5.5|GPT-5.5 (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-5.5-pro|GPT-5.5 Pro (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-5.6-luna|GPT-5.6 Luna (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-5.6-sol|GPT-5.6 Sol (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-5.6-terra|GPT-5.6 Terra (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-6-astra|GPT-6 Astra (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-6-luna|GPT-6 Luna (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-6-sol|GPT-6 Sol (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-6.1-sol|GPT-6.1 Sol (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/gpt-6.1-terra|GPT-6.1 Terra (OpenAI)|1050000|922000|128000
llmgateway-providers|openai/o3|o3 (OpenAI)|200000||100000
llmgateway-providers|perplexity/sonar|Sonar (Perplexity)|130000||4096
llmgateway-providers|quartz/gemini-3.1-pro-preview|Gemini 3.1 Pro (Preview) (Quartz)|1048576||65536
llmgateway-providers|reka-ai/deepseek-v4.1-flash|DeepSeek V4.1 Flash (reka-ai)|1048576||393216
llmgateway-providers|reka-ai/glm-5.3-flash|GLM-5.3 Flash (reka-ai)|1048576||262144
llmgateway-providers|reka-ai/reka-edge-2603|Reka Edge 2603 (reka-ai)|16384||16384
llmgateway-providers|runpod/glm-5.3|GLM-5.3 (Runpod)|262144||131072
llmgateway-providers|runpod/kimi-k3|Kimi K3 (Runpod)|1048576||1048576
llmgateway-providers|runpod/kimi-k3.1-pro|Kimi K3.1 Pro (Runpod)|1048576||1048576
llmgateway-providers|runpod/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed (Runpod)|1048576||1048576
llmgateway-providers|runware/deepseek-v4-flash|DeepSeek V4 Flash (Runware)|1048576||384000
llmgateway-providers|runware/deepseek-v4-pro|DeepSeek V4 Pro (Runware)|1048576||384000
llmgateway-providers|runware/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Runware)|1048576||384000
llmgateway-providers|runware/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (runware)|1048576||1048576
llmgateway-providers|runware/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (runware)|1048576||1048576
llmgateway-providers|runware/gemma-4-31b-it|Gemma 4 31B IT (Runware)|262144||65536
llmgateway-providers|runware/glm-5.2|GLM-5.2 (Runware)|1024000||128000
llmgateway-providers|runware/glm-5.3|GLM-5.3 (Runware)|1000000||131072
llmgateway-providers|runware/glm-5.3-flash|GLM-5.3 Flash (Runware)|1000000||131072
llmgateway-providers|runware/kimi-k3|Kimi K3 (Runware)|1048576||1048576
llmgateway-providers|runware/kimi-k3.1-pro|Kimi K3.1 Pro (runware)|950000||950000
llmgateway-providers|sakana/fugu-max|Fugu Max (Sakana AI)|1000000||1000000
llmgateway-providers|sakana/fugu-ultra|Fugu Ultra (Sakana AI)|1000000||1000000
llmgateway-providers|sakana/fugu-ultra-v2.0|Fugu Ultra v2.0 (Sakana AI)|1000000||1000000
llmgateway-providers|sakana/sakana-namazu|Sakana Namazu (Sakana AI)|262144||262144
llmgateway-providers|sciforium/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (sciforium)|1048576||384000
llmgateway-providers|sciforium/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (sciforium)|1048576||1048576
llmgateway-providers|scx-ai-gp/deepseek-v4.1-flash|DeepSeek V4.1 Flash (SCX.ai)|1000000||384000
llmgateway-providers|scx-ai-gp/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (scx-ai-gp)|1050000||384000
llmgateway-providers|scx-ai-gp/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (scx-ai-gp)|1050000||1050000
llmgateway-providers|scx-ai-gp/glm-5.2|GLM-5.2 (SCX.ai)|1000000||131072
llmgateway-providers|scx-ai-gp/glm-5.2-fast|GLM-5.2 Turbo (SCX.ai)|1000000||131072
llmgateway-providers|scx-ai-gp/glm-5.3|GLM-5.3 (SCX.ai)|1000000||128000
llmgateway-providers|scx-ai-gp/glm-5.3-fast|GLM 5.3 Fast (SCX.ai)|1000000||128000
llmgateway-providers|scx-ai-gp/glm-5.3-flash|GLM-5.3 Flash (SCX.ai)|1048576||131072
llmgateway-providers|scx-ai-gp/kimi-k2.7-code|Kimi K2.7 Code (SCX.ai)|262144||262144
llmgateway-providers|scx-ai-gp/kimi-k3|Kimi K3 (SCX.ai)|1048576||1048576
llmgateway-providers|scx-ai-gp/kimi-k3.1-pro|Kimi K3.1 Pro (scx-ai-gp)|1048576||1048576
llmgateway-providers|scx-ai-gp/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed (scx-ai-gp)|1000000||1000000
llmgateway-providers|scx-ai-gp/qwen3.8-max|Qwen3.8 Max (SCX.ai)|1000000||131072
llmgateway-providers|scx-ai/gpt-oss-120b|GPT OSS 120B (SCX.ai (Turbo))|131072||32768
llmgateway-providers|scx-ai/minimax-m2.7|MiniMax M2.7 (SCX.ai (Turbo))|196608||196608
llmgateway-providers|scx-ai/qwen3-32b|Qwen3 32B (SCX.ai (Turbo))|32768||8192
llmgateway-providers|tencent/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731 (Tencent Cloud)|1000000||393216
llmgateway-providers|tencent/deepseek-v4-pro|DeepSeek V4 Pro (Tencent Cloud)|1000000||393216
llmgateway-providers|tencent/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Tencent Cloud)|1000000||393216
llmgateway-providers|tencent/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Tencent Cloud)|1000000||393216
llmgateway-providers|tencent/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (Tencent Cloud)|1000000||393216
llmgateway-providers|tencent/glm-5|GLM-5 (Tencent Cloud)|200000||128000
llmgateway-providers|tencent/glm-5-turbo|GLM-5 Turbo (Tencent Cloud)|200000||128000
llmgateway-providers|tencent/glm-5.1|GLM-5.1 (Tencent Cloud)|200000||128000
llmgateway-providers|tencent/glm-5.2|GLM-5.2 (Tencent Cloud)|1000000||128000
llmgateway-providers|tencent/glm-5.3|GLM-5.3 (Tencent Cloud)|1000000||128000
llmgateway-providers|tencent/glm-5.3-flash|GLM-5.3 Flash (Tencent Cloud)|1000000||131072
llmgateway-providers|tencent/glm-5.3-flashx|GLM-5.3 FlashX (Tencent Cloud)|1000000||131072
llmgateway-providers|tencent/glm-5v-turbo|GLM-5V Turbo (Tencent Cloud)|200000||128000
llmgateway-providers|tencent/hy-mt2-plus|Hy-MT2 Plus (Tencent Cloud)|8192||4096
llmgateway-providers|tencent/hy3|Hy3 (Tencent Cloud)|262144||131072
llmgateway-providers|tencent/hy4-preview|Hy4 Preview (Tencent Cloud)|1000000||65536
llmgateway-providers|tencent/kimi-k2.6|Kimi K2.6 (Tencent Cloud)|262144||262144
llmgateway-providers|tencent/kimi-k2.7-code|Kimi K2.7 Code (Tencent Cloud)|262144||262144
llmgateway-providers|tencent/kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed (Tencent Cloud)|262144||262144
llmgateway-providers|tencent/kimi-k2.8-preview|Kimi K2.8 Preview (Tencent Cloud)|1000000||1000000
llmgateway-providers|tencent/kimi-k3|Kimi K3 (Tencent Cloud)|1048576||1048576
llmgateway-providers|tencent/mimo-v2.6-flash|MiMo V2.6 Flash (Tencent Cloud)|1000000||131072
llmgateway-providers|tencent/mimo-v2.6-pro|MiMo V2.6 Pro (Tencent Cloud)|1000000||131072
llmgateway-providers|tencent/minimax-m2.7|MiniMax M2.7 (Tencent Cloud)|200000||128000
llmgateway-providers|tencent/minimax-m3|MiniMax M3 (Tencent Cloud)|1000000||131072
llmgateway-providers|tencent/step-5-preview|Step 5 Preview (Tencent Cloud)|1000000|1000000|65536
llmgateway-providers|together-ai/beam-1.0-501b-a23b|Beam 1.0 501B A23B (Together AI)|1048576||131072
llmgateway-providers|together-ai/deepseek-v4-pro|DeepSeek V4 Pro (Together AI)|1048576||163840
llmgateway-providers|together-ai/deepseek-v4.1-flash|DeepSeek V4.1 Flash (Together AI)|1048576||393216
llmgateway-providers|together-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017 (Together AI)|1048576||393216
llmgateway-providers|together-ai/deepseek-v4.1-flash-latest|deepseek-v4.1-flash-latest (Together AI)|1048576||393216
llmgateway-providers|together-ai/glm-4.7|GLM-4.7 (Together AI)|202752||128000
llmgateway-providers|together-ai/glm-5.3|GLM-5.3 (Together AI)|1048576||943717
llmgateway-providers|together-ai/glm-5.3-flash|GLM-5.3 Flash (Together AI)|1048576||943717
llmgateway-providers|together-ai/gpt-oss-120b|GPT OSS 120B (Together AI)|131072||32768
llmgateway-providers|together-ai/kimi-k3|Kimi K3 (Together AI)|1000000||1000000
llmgateway-providers|together-ai/kimi-k3.1-pro|Kimi K3.1 Pro (Together AI)|1048576||1048576
llmgateway-providers|together-ai/minimax-m3.1-flash|MiniMax M3.1 Flash (Together AI)|1048576||1048576
llmgateway-providers|together-ai/muse-glimmer-30b|Muse Glimmer 30B (Together AI)|131072||117964
llmgateway-providers|together-ai/muse-spark-open|Muse Spark Open (Together AI)|1048576||943718
llmgateway-providers|vertex-anthropic/claude-haiku-4-5|Claude Haiku 4.5 (Vertex AI (Anthropic))|200000||64000
llmgateway-providers|vertex-anthropic/claude-opus-4-5-20251101|Claude Opus 4.5 (Vertex AI (Anthropic))|200000||32000
llmgateway-providers|vertex-anthropic/claude-opus-4-6|Claude Opus 4.6 (Vertex AI (Anthropic))|1000000||128000
llmgateway-providers|vertex-anthropic/claude-opus-4-7|Claude Opus 4.7 (Vertex AI (Anthropic))|1000000||128000
llmgateway-providers|vertex-anthropic/claude-sonnet-4-5|Claude Sonnet 4.5 (Vertex AI (Anthropic))|200000||64000
llmgateway-providers|vertex-anthropic/claude-sonnet-4-6|Claude Sonnet 4.6 (Vertex AI (Anthropic))|1000000||64000
llmgateway-providers|vertex-anthropic/claude-sonnet-5|Claude Sonnet 5 (Vertex AI (Anthropic))|1000000||128000
llmgateway-providers|vertex-openai/grok-4-20-non-reasoning|Grok 4.20 Non-Reasoning (Vertex AI (OpenAI-compatible))|2000000||30000
llmgateway-providers|vertex-openai/grok-4-20-reasoning|Grok 4.20 Reasoning (Vertex AI (OpenAI-compatible))|2000000||30000
llmgateway-providers|vertex-openai/grok-4-6|Grok 4.6 (Vertex AI (OpenAI-compatible))|500000||500000
llmgateway-providers|vertex-openai/grok-4-7|Grok 4.7 (Vertex AI (OpenAI-compatible))|524288||524288
llmgateway-providers|xai/grok-4|Grok 4 (xAI)|256000||256000
llmgateway-providers|xai/grok-4-20-beta-0309-non-reasoning|Grok 4.20 Beta Non-Reasoning (0309) (xAI)|2000000||30000
llmgateway-providers|xai/grok-4-20-beta-0309-reasoning|Grok 4.20 Beta Reasoning (0309) (xAI)|2000000||30000
llmgateway-providers|xai/grok-4-3|Grok 4.3 (xAI)|1000000||1000000
llmgateway-providers|xai/grok-4-5|Grok 4.5 (xAI)|500000||500000
llmgateway-providers|xai/grok-4-6|Grok 4.6 (xAI)|500000||500000
llmgateway-providers|xai/grok-4-7|Grok 4.7 (xAI)|500000||500000
llmgateway-providers|xai/grok-build-0-1|Grok Build 0.1 (xAI)|256000||256000
llmgateway-providers|xiaomi/mimo-v2.6-flash|MiMo V2.6 Flash (Xiaomi)|1000000||131072
llmgateway-providers|xiaomi/mimo-v2.6-pro|MiMo V2.6 Pro (Xiaomi)|1000000||131072
llmgateway-providers|xiaomi/mimo-v2.6-pro-ultraspeed|MiMo V2.6 Pro UltraSpeed (Xiaomi)|1000000||131072
llmgateway-providers|zai/glm-4-32b-0414-128k|GLM-4 32B (0414-128k) (Z AI)|128000||128000
llmgateway-providers|zai/glm-4.5|GLM-4.5 (Z AI)|128000||98304
llmgateway-providers|zai/glm-4.5-air|GLM-4.5 Air (Z AI)|128000||98304
llmgateway-providers|zai/glm-4.5-airx|GLM-4.5 AirX (Z AI)|128000||128000
llmgateway-providers|zai/glm-4.5-x|GLM-4.5 X (Z AI)|128000||128000
llmgateway-providers|zai/glm-4.5v|GLM-4.5V (Z AI)|128000||16000
llmgateway-providers|zai/glm-4.6|GLM-4.6 (Z AI)|200000||131072
llmgateway-providers|zai/glm-4.6v|GLM-4.6V (Z AI)|128000||16000
llmgateway-providers|zai/glm-4.6v-flashx|GLM-4.6V FlashX (Z AI)|128000||16000
llmgateway-providers|zai/glm-4.7|GLM-4.7 (Z AI)|200000||128000
llmgateway-providers|zai/glm-4.7-flashx|GLM-4.7 FlashX (Z AI)|200000||128000
llmgateway-providers|zai/glm-5|GLM-5 (Z AI)|202800||131100
llmgateway-providers|zai/glm-5.1|GLM-5.1 (Z AI)|200000||128000
llmgateway-providers|zai/glm-5.2|GLM-5.2 (Z AI)|1000000||128000
llmgateway-providers|zai/glm-5.3|GLM-5.3 (Z AI)|1000000||128000
llmgateway-providers|zai/glm-5.3-flash|GLM-5.3 Flash (Z AI)|1048576||131072
llmgateway-providers|zai/glm-5.3-flashx|GLM-5.3 FlashX (Z AI)|1048576||131072
llmtech|nvidia/Qwen3.8-27B-NVFP4|Qwen3.8 27B|262144||32768
llmtr|gemma-4|Gemma 4|131072||131072
llmtr|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
llmtr|magibu-11b-v8|Magibu 11B v8|8192||8192
llmtr|medgemma-4b|MedGemma 4B|8192||8192
llmtr|meta/muse-spark-1.2-contributor|Muse Spark 1.2 Contributor|1048576||131072
llmtr|mimo/mimo-v2.5|MiMo-V2.5|1000000||131072
llmtr|mimo/mimo-v2.5-pro|MiMo-V2.5-Pro|1000000||131072
llmtr|mistral/voxtral-small-latest|Voxtral Small (latest)|32000||32000
llmtr|muse-glimmer-30b-tr|Muse Glimmer 30B (TR)|131072||131072
llmtr|perplexity/sonar-deep-research|Sonar Deep Research|128000||32768
llmtr|poolside/laguna-xs-2.1|Laguna XS 2.1|262144||32768
llmtr|publicai/apertus-70b-instruct|Apertus 70B Instruct|65536||8192
llmtr|publicai/apertus-8b-instruct|Apertus 8B Instruct|65536||8192
llmtr|qwen/qwen-flash|Qwen Flash|1000000||32768
llmtr|qwen/qwen-plus|Qwen Plus|1000000||32768
llmtr|qwen/qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
llmtr|qwen/qwen3-coder-plus|Qwen3 Coder Plus|1000000||65536
llmtr|qwen/qwen3-max|Qwen3 Max|256000||65536
llmtr|qwen/qwen3-vl-plus|Qwen3-VL Plus|256000||32768
llmtr|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|256000||65536
llmtr|qwen/qwen3.5-plus|Qwen3.5 Plus|1000000||65536
llmtr|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
llmtr|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||65536
llmtr|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
llmtr|qwen3-6-35b|Qwen3.6 35B-A3B|16384||16384
llmtr|sakana/fugu-ultra|Fugu Ultra|1000000||1000000
llmtr|thinkingmachines/inkling|Inkling|262144||262144
llmtr|thinkingmachines/inkling-small|Inkling Small|262144||262144
llmtr|trendyol-asure-12b|Trendyol Asure 12B|40960||40960
llmtr|upstage/solar-pro2|Solar Pro 2|65536||8192
llmtr|upstage/solar-pro3|Solar Pro 3|131072||8192
llmtr|upstage/solar-pro4|Solar Pro 4|524288||131072
lmstudio|openai/gpt-oss-20b|GPT OSS 20B|131072||131072
lmstudio|qwen/qwen3-30b-a3b-2507|Qwen3 30B A3B 2507|262144||16384
lmstudio|qwen/qwen3-coder-30b|Qwen3 Coder 30B|262144||65536
logits|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
logits|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
longcat|LongCat-2.0||1048576||131072
longcat|LongCat-2.5-Preview||1048576||262144
lowrouter|auto/anthropic/claude-fable-5|Claude Fable 5|1000000||128000
lowrouter|auto/anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
lowrouter|auto/anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
lowrouter|auto/anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
lowrouter|auto/anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
lowrouter|auto/anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
lowrouter|auto/anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
lowrouter|auto/anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
lowrouter|auto/anthropic/claude-opus-5|Claude Opus 5|1000000||128000
lowrouter|auto/anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
lowrouter|auto/anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
lowrouter|auto/anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
lowrouter|auto/anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
lowrouter|auto/mistralai/codestral-2508|Codestral 25.08|128000||8192
lowrouter|auto/mistralai/ministral-14b-2512|Ministral 3 14B|262144||262144
lowrouter|auto/mistralai/ministral-3b-2512|Ministral 3 3B|262144||262144
lowrouter|auto/mistralai/ministral-8b-2512|Ministral 3 8B|262144||262144
lowrouter|auto/mistralai/mistral-large-2512|Mistral Large 3|262144||262144
lowrouter|auto/mistralai/mistral-large-4|Mistral Large 4|524288||262144
lowrouter|auto/mistralai/mistral-medium-3.5|Mistral Medium 3.5|262144||262144
lowrouter|auto/mistralai/mistral-small-2603|Mistral Small 4|256000||256000
lowrouter|auto/openai/gpt-4.1|GPT-4.1|1047576||32768
lowrouter|auto/openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
lowrouter|auto/openai/gpt-4o|GPT-4o|128000||16384
lowrouter|auto/openai/gpt-4o-mini|GPT-4o mini|128000||16384
lowrouter|auto/openai/gpt-5|GPT-5|400000|272000|128000
lowrouter|auto/openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
lowrouter|auto/openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
lowrouter|auto/openai/gpt-5.2|GPT-5.2|400000|272000|128000
lowrouter|auto/openai/gpt-5.4|GPT-5.4|1050000|922000|128000
lowrouter|auto/openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
lowrouter|auto/openai/gpt-5.5|GPT-5.5|1050000|922000|128000
lowrouter|auto/openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
lowrouter|auto/openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
lowrouter|auto/openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
lowrouter|auto/openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
lowrouter|auto/openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
lowrouter|auto/openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
lowrouter|auto/openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
lowrouter|auto/openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
lowrouter|auto/openai/gpt-oss-120b|GPT OSS 120B|131072||131072
lowrouter|auto/openai/gpt-oss-20b|GPT OSS 20B|131072||131072
lowrouter|auto/openai/gpt-oss-safeguard-120b|GPT OSS Safeguard 120B|131072||131072
lowrouter|auto/openai/gpt-oss-safeguard-20b|GPT OSS Safeguard 20B|131072||131072
lowrouter|auto/openai/o3|o3|200000||100000
lucidquery|lucidnova-rf1-100b|LucidNova RF1 100B|120000||8000
lucidquery|lucidquery-agi-01-frontier|AGI-01 Frontier|300000||120000
lucidquery|lucidquery-agi-01-swift|AGI-01 Swift|300000||120000
lucidquery|lucidquery-nexus-coder|LucidQuery Nexus Coder|250000||60000
lyceum|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||65536
lyceum|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash 1017|1048576||131072
lyceum|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||65536
lyceum|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||65536
lyceum|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||65536
lyceum|qwen/qwen3.8-27b|Qwen3.8 27B|262144||65536
lyceum|z-ai/glm-5.3|GLM-5.3|1048576||65536
lyceum|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||65536
lynkr|lynkr-auto|Lynkr Auto (complexity routing)|128000||8192
mallard|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||235929
meganova|MiniMaxAI/MiniMax-M2.1|MiniMax M2.1|196608||131072
meganova|MiniMaxAI/MiniMax-M2.5|MiniMax M2.5|204800||131072
meganova|Qwen/Qwen2.5-VL-32B-Instruct|Qwen2.5 VL 32B Instruct|16384||16384
meganova|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B A22B Instruct 2507|262000||262000
meganova|Qwen/Qwen3.5-Plus|Qwen3.5 Plus|1000000||65536
meganova|XiaomiMiMo/MiMo-V2-Flash|MiMo V2 Flash|262144||32000
meganova|deepseek-ai/DeepSeek-R1-0528|DeepSeek R1 0528|163840||64000
meganova|deepseek-ai/DeepSeek-V3-0324|DeepSeek V3 0324|163840||163840
meganova|deepseek-ai/DeepSeek-V3.1|DeepSeek V3.1|164000||164000
meganova|deepseek-ai/DeepSeek-V3.2|DeepSeek V3.2|164000||164000
meganova|deepseek-ai/DeepSeek-V3.2-Exp|DeepSeek V3.2 Exp|164000||164000
meganova|meta-llama/Llama-3.3-70B-Instruct|Llama 3.3 70B Instruct|131072||16384
meganova|mistralai/Mistral-Nemo-Instruct-2407|Mistral Nemo Instruct 2407|131072||65536
meganova|mistralai/Mistral-Small-3.2-24B-Instruct-2506|Mistral Small 3.2 24B Instruct|32768||8192
meganova|moonshotai/Kimi-K2-Thinking|Kimi K2 Thinking|262144||262144
meganova|moonshotai/Kimi-K2.5|Kimi K2.5|262144||262144
meganova|zai-org/GLM-4.6|GLM-4.6|202752||131072
meganova|zai-org/GLM-4.7|GLM-4.7|202752||131072
meganova|zai-org/GLM-5|GLM-5|202752||131072
melious|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
melious|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
melious|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
melious|glm-5.3|GLM-5.3|1000000||131072
melious|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
melious|kimi-k2.6|Kimi K2.6|256000||256000
melious|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
melious|kimi-k3|Kimi K3|1000000||1000000
meragpt|restyler-1|Restyler 1|4096||2048
merge-gateway|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
merge-gateway|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
merge-gateway|anthropic/claude-fable-5-2|Claude Fable 5.2|1000000||128000
merge-gateway|anthropic/claude-haiku-4-5-20251001|Claude Haiku 4.5 (20251001)|200000||64000
merge-gateway|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
merge-gateway|anthropic/claude-opus-4-1-20250805|Claude Opus 4.1 (20250805)|200000||32000
merge-gateway|anthropic/claude-opus-4-5-20251101|Claude Opus 4.5 (20251101)|200000||64000
merge-gateway|anthropic/claude-opus-4-6|Claude Opus 4.6|1000000||128000
merge-gateway|anthropic/claude-opus-4-6-fast|Claude Opus 4.6 Fast|1000000||128000
merge-gateway|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
merge-gateway|anthropic/claude-opus-4-7-fast|Claude Opus 4.7 Fast|1000000||128000
merge-gateway|anthropic/claude-opus-4-8|Claude Opus 4.8|1000000||128000
merge-gateway|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
merge-gateway|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
merge-gateway|anthropic/claude-sonnet-4-5-20250929|Claude Sonnet 4.5 (20250929)|200000||64000
merge-gateway|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|1000000||128000
merge-gateway|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
merge-gateway|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
merge-gateway|bytedance/dola-seed-2.0-code|Seed 2.0 Code|256000||128000
merge-gateway|bytedance/dola-seed-2.0-code-preview|Dola Seed 2.0 Code (preview)|131072||32768
merge-gateway|bytedance/dola-seed-2.0-lite|Seed 2.0 Lite|256000||128000
merge-gateway|bytedance/dola-seed-2.0-mini|Seed 2.0 Mini|256000||128000
merge-gateway|bytedance/dola-seed-2.0-pro|Seed 2.0 Pro|256000||128000
merge-gateway|cohere/command-a-03-2025|Command A 03-2025|256000||8000
merge-gateway|cohere/command-r-08-2024|Command R 08-2024|128000||4000
merge-gateway|cohere/command-r-plus-08-2024|Command R+ 08-2024|128000||4000
merge-gateway|cohere/command-r7b-12-2024|Command R7B 12-2024|128000||4000
merge-gateway|deepseek/deepseek-r1|DeepSeek R1|163840||40960
merge-gateway|deepseek/deepseek-r1-0528|DeepSeek R1 (0528)|65536||32768
merge-gateway|deepseek/deepseek-v3|DeepSeek V3|163840||81920
merge-gateway|deepseek/deepseek-v3.1|DeepSeek V3.1|131072||32768
merge-gateway|deepseek/deepseek-v3.2|DeepSeek V3.2|128000||32768
merge-gateway|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
merge-gateway|deepseek/deepseek-v4-flash-0423|DeepSeek V4 Flash 0423|131072||32768
merge-gateway|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
merge-gateway|deepseek/deepseek-v4-flash-0731-fast|DeepSeek V4 Flash 0731|1000000||384000
merge-gateway|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
merge-gateway|deepseek/deepseek-v4-pro-0423|DeepSeek V4 Pro 0423|1000000||393216
merge-gateway|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
merge-gateway|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
merge-gateway|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
merge-gateway|google/gemini-2.5-computer-use-preview-10-2025|Gemini 2.5 Computer Use Preview (10-2025)|128000||64000
merge-gateway|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
merge-gateway|google/gemini-2.5-flash-image|Gemini 2.5 Flash Image|32768||32768
merge-gateway|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1000000||65536
merge-gateway|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
merge-gateway|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
merge-gateway|google/gemini-3-pro-image|Gemini 3 Pro Image|65536||65536
merge-gateway|google/gemini-3.1-flash-image|Gemini 3.1 Flash Image|32768||32768
merge-gateway|google/gemini-3.1-flash-lite|Gemini 3.1 Flash-Lite|1048576||65536
merge-gateway|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
merge-gateway|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
merge-gateway|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
merge-gateway|google/gemini-3.5-flash-lite|Gemini 3.5 Flash-Lite|1048576||65536
merge-gateway|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
merge-gateway|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
merge-gateway|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
merge-gateway|google/gemini-4-argon|Gemini 4 Argon|1048576||65536
merge-gateway|google/gemini-4-carbon|Gemini 4 Carbon|1048576||65536
merge-gateway|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
merge-gateway|google/gemini-embedding-001|Gemini Embedding 001|2048||4096
merge-gateway|google/gemini-embedding-2|Gemini Embedding 2|8192||8192
merge-gateway|google/gemini-flash-latest|Gemini Flash Latest|1048576||65536
merge-gateway|google/gemini-flash-lite-latest|Gemini Flash-Lite Latest|1048576||65536
merge-gateway|google/gemma-3-12b-it|Gemma 3 12B|128000||8192
merge-gateway|google/gemma-3-27b-it|Gemma 3 27B IT|131072||32768
merge-gateway|google/gemma-3-4b-it|Gemma 3 4B|128000||8192
merge-gateway|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B|262144||65536
merge-gateway|google/gemma-4-31b-it|Gemma 4 31B It|262144||65536
merge-gateway|meta/llama-3.1-70b-instruct|Llama 3.1 70B|128000||2048
merge-gateway|meta/llama-3.1-8b-instruct|Llama 3.1 8B|128000||2048
merge-gateway|meta/llama-3.3-70b-instruct|Llama 3.3 70B Instruct|131072||32768
merge-gateway|meta/muse-spark-open|Muse Spark Open|1048576||131072
merge-gateway|minimax/minimax-m2|MiniMax M2|204800||8192
merge-gateway|minimax/minimax-m2.1|MiniMax M2.1|204800||8192
merge-gateway|minimax/minimax-m2.5|MiniMax M2.5|204800||8192
merge-gateway|minimax/minimax-m2.5-highspeed|MiniMax M2.5 Highspeed|204800||8192
merge-gateway|minimax/minimax-m2.7|MiniMax M2.7|204800||8192
merge-gateway|minimax/minimax-m2.7-highspeed|MiniMax M2.7 Highspeed|204800||8192
merge-gateway|minimax/minimax-m3|MiniMax M3|1000000||128000
merge-gateway|minimax/minimax-m3.1-flash|MiniMax M3.1 Flash|1000000||128000
merge-gateway|mistral/codestral-latest|Codestral (latest)|256000||4096
merge-gateway|mistral/devstral-2512|Devstral 2|256000||256000
merge-gateway|mistral/devstral-medium-latest|Devstral 2 (latest)|262144||262144
merge-gateway|mistral/magistral-medium-latest|Magistral Medium (latest)|128000||16384
merge-gateway|mistral/mistral-large-2512|Mistral Large 3|256000||256000
merge-gateway|mistral/mistral-large-latest|Mistral Large (latest)|262144||262144
merge-gateway|mistral/mistral-medium-2505|Mistral Medium 3|128000||128000
merge-gateway|mistral/mistral-medium-latest|Mistral Medium (latest)|262144||262144
merge-gateway|mistral/mistral-small-latest|Mistral Small (latest)|256000||256000
merge-gateway|mistral/pixtral-large-latest|Pixtral Large (latest)|128000||128000
merge-gateway|moonshot/kimi-k2.5|Kimi K2.5|262144||262144
merge-gateway|moonshot/kimi-k2.6|Kimi K2.6|262144||262144
merge-gateway|moonshot/kimi-k2.7-code|Kimi K2.7 Code|262144||32768
merge-gateway|moonshot/kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed|262144||32768
merge-gateway|moonshot/kimi-k3|Kimi K3|1048576||1048576
merge-gateway|moonshot/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
merge-gateway|nvidia/nemotron-3-nano-30b-a3b|Nemotron 3 Nano 30B A3B|256000||32000
merge-gateway|nvidia/nemotron-3.5-lightning-30b-a3b|Nemotron 3.5 Lightning 30B A3B|1000000||262144
merge-gateway|nvidia/nemotron-nano-9b-v2|Nemotron Nano 9B|128000||8192
merge-gateway|openai/gpt-3.5-turbo|GPT-3.5 Turbo|16385||4096
merge-gateway|openai/gpt-4|GPT-4|8192||8192
merge-gateway|openai/gpt-4-turbo|GPT-4 Turbo|128000||4096
merge-gateway|openai/gpt-4.1|GPT-4.1|1047576||32768
merge-gateway|openai/gpt-4.1-mini|GPT-4.1 Mini|1047576||32768
merge-gateway|openai/gpt-4.1-nano|GPT-4.1 Nano|1047576||32768
merge-gateway|openai/gpt-4o|GPT-4o|128000||16384
merge-gateway|openai/gpt-4o-2024-05-13|GPT-4o (2024-05-13)|128000||4096
merge-gateway|openai/gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000||16384
merge-gateway|openai/gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
merge-gateway|openai/gpt-4o-mini|GPT-4o Mini|128000||16384
merge-gateway|openai/gpt-5|GPT-5|400000|272000|128000
merge-gateway|openai/gpt-5-chat-latest|GPT-5 Chat Latest|128000||16384
merge-gateway|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
merge-gateway|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
merge-gateway|openai/gpt-5-search-api|GPT-5 Search API|272000||128000
merge-gateway|openai/gpt-5.1|GPT-5.1|400000|272000|128000
merge-gateway|openai/gpt-5.1-chat-latest|GPT-5.1 Chat Latest|128000||16384
merge-gateway|openai/gpt-5.2|GPT-5.2|400000|272000|128000
merge-gateway|openai/gpt-5.2-chat-latest|GPT-5.2 Chat Latest|128000||16384
merge-gateway|openai/gpt-5.3-chat-latest|GPT-5.3 Chat Latest|128000||16384
merge-gateway|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
merge-gateway|openai/gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
merge-gateway|openai/gpt-5.4-mini|GPT-5.4 Mini|400000|272000|128000
merge-gateway|openai/gpt-5.4-mini-fast|GPT-5.4 Mini Fast|400000|272000|128000
merge-gateway|openai/gpt-5.4-nano|GPT-5.4 Nano|400000|272000|128000
merge-gateway|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
merge-gateway|openai/gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
merge-gateway|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
merge-gateway|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
merge-gateway|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
merge-gateway|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
merge-gateway|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
merge-gateway|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
merge-gateway|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
merge-gateway|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
merge-gateway|openai/gpt-audio|GPT Audio|128000||16384
merge-gateway|openai/gpt-audio-mini|GPT Audio Mini|128000||16384
merge-gateway|openai/gpt-oss-120b|GPT-OSS 120B|128000||32000
merge-gateway|openai/gpt-oss-20b|GPT-OSS 20B|128000||32000
merge-gateway|openai/gpt-oss-safeguard-120b|GPT OSS Safeguard 120B|4096||4096
merge-gateway|openai/gpt-oss-safeguard-20b|GPT OSS Safeguard 20B|4096||4096
merge-gateway|openai/o1|o1|200000||100000
merge-gateway|openai/o3|o3|200000||100000
merge-gateway|openai/o3-mini|o3 Mini|200000||100000
merge-gateway|openai/o4-mini|o4 Mini|200000||100000
merge-gateway|openai/whisper-1|Whisper|448000||4096
merge-gateway|qwen/qwen-flash|Qwen Flash|1000000||250000
merge-gateway|qwen/qwen-plus|Qwen Plus|1000000||250000
merge-gateway|qwen/qwen3-235b-a22b|Qwen3 235B A22B|131072||32768
merge-gateway|qwen/qwen3-235b-a22b-instruct-2507|Qwen3 235B A22B Instruct 2507|131072||32768
merge-gateway|qwen/qwen3-30b-a3b|Qwen3 30B A3B|131072||32768
merge-gateway|qwen/qwen3-32b|Qwen3 32B|131072||32768
merge-gateway|qwen/qwen3-coder-480b-a35b-instruct|Qwen3 Coder 480B A35B Instruct|131072||32768
merge-gateway|qwen/qwen3-coder-flash|Qwen3 Coder Flash|1000000||250000
merge-gateway|qwen/qwen3-coder-next|Qwen3 Coder Next|262144||65536
merge-gateway|qwen/qwen3-coder-plus|Qwen3 Coder Plus|1000000||250000
merge-gateway|qwen/qwen3-max|Qwen3 Max|262144||65536
merge-gateway|qwen/qwen3-max-preview|Qwen3 Max Preview|256000||65536
merge-gateway|qwen/qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct|131072||32768
merge-gateway|qwen/qwen3-next-80b-a3b-thinking|Qwen3-Next 80B-A3B (Thinking)|131072||32768
merge-gateway|qwen/qwen3-vl-235b-a22b-instruct|Qwen3-VL 235B A22B Instruct|131072||32768
merge-gateway|qwen/qwen3-vl-235b-a22b-thinking|Qwen3-VL 235B A22B Thinking|131072||32768
merge-gateway|qwen/qwen3-vl-30b-a3b-instruct|Qwen3-VL 30B-A3B Instruct|131072||32768
merge-gateway|qwen/qwen3-vl-flash|Qwen3-VL Flash|262144||65536
merge-gateway|qwen/qwen3-vl-plus|Qwen3-VL Plus|262144||65536
merge-gateway|qwen/qwen3.5-122b-a10b|Qwen3.5 122B A10B|131072||32768
merge-gateway|qwen/qwen3.5-27b|Qwen3.5 27B|131072||32768
merge-gateway|qwen/qwen3.5-35b-a3b|Qwen3.5 35B A3B|131072||32768
merge-gateway|qwen/qwen3.5-397b-a17b|Qwen3.5 397B A17B|131072||32768
merge-gateway|qwen/qwen3.5-4b|Qwen3.5 4B|262144||32768
merge-gateway|qwen/qwen3.5-9b|Qwen3.5 9B|262144||32768
merge-gateway|qwen/qwen3.5-flash|Qwen3.5 Flash|1000000||250000
merge-gateway|qwen/qwen3.5-plus|Qwen3.5 Plus|1000000||250000
merge-gateway|qwen/qwen3.6-27b|Qwen3.6 27B|256000||64000
merge-gateway|qwen/qwen3.6-35b-a3b|Qwen3.6 35B A3B|262144||65536
merge-gateway|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||250000
merge-gateway|qwen/qwen3.6-max-preview|Qwen3.6 Max Preview|256000||65536
merge-gateway|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||250000
merge-gateway|qwen/qwen3.7-max|Qwen3.7 Max|1000000||250000
merge-gateway|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||65536
merge-gateway|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||262144
merge-gateway|qwen/qwen3.8-27b|Qwen3.8 27B|262144||65536
merge-gateway|qwen/qwen3.8-flash|Qwen3.8 Flash|977000||128000
merge-gateway|qwen/qwen3.8-max|Qwen3.8 Max|1000000||131072
merge-gateway|sakana/fugu-max|Fugu Max|1000000||128000
merge-gateway|sakana/fugu-ultra|Fugu Ultra|1000000||128000
merge-gateway|sakana/sakana-namazu|Sakana Namazu|262144||65536
merge-gateway|thinkingmachines/inkling|Inkling|1048000||32000
merge-gateway|writer/palmyra-x4|Palmyra X4|128000||32000
merge-gateway|writer/palmyra-x5|Palmyra X5|1000000||250000
merge-gateway|xai/grok-4.20-0309-non-reasoning|Grok 4.20 Non-Reasoning|1000000||1000000
merge-gateway|xai/grok-4.20-0309-reasoning|Grok 4.20|1000000||1000000
merge-gateway|xai/grok-4.3|Grok 4.3|1000000||1000000
merge-gateway|xai/grok-4.5|Grok 4.5|500000||500000
merge-gateway|xai/grok-4.6|Grok 4.6|500000||500000
merge-gateway|xai/grok-4.7|Grok 4.7|500000||500000
merge-gateway|xai/grok-build-0.1|Grok Build 0.1|256000||256000
merge-gateway|zai/glm-4.5|GLM-4.5|128000||98304
merge-gateway|zai/glm-4.5-air|GLM-4.5 Air|128000||98304
merge-gateway|zai/glm-4.5v|Glm 4.5V|128000||32000
merge-gateway|zai/glm-4.6|GLM-4.6|200000||131072
merge-gateway|zai/glm-4.7|GLM-4.7|200000||131072
merge-gateway|zai/glm-4.7-flash|GLM 4.7 Flash|200000||128000
merge-gateway|zai/glm-4.7-flashx|GLM-4.7 FlashX|200000||131072
merge-gateway|zai/glm-5|GLM-5|200000||131072
merge-gateway|zai/glm-5-turbo|GLM-5 Turbo|200000||131072
merge-gateway|zai/glm-5.1|GLM-5.1|200000||131072
merge-gateway|zai/glm-5.2|GLM 5.2|1000000||131072
merge-gateway|zai/glm-5.3|GLM-5.3|1000000||131072
merge-gateway|zai/glm-5.3-flash|GLM-5.3 Flash|1000000||131072
meta|muse-ember-1.0|Muse Ember|1048576||524288
meta|muse-spark-1.1|Muse Spark 1.1|1048576||131072
meta|muse-spark-1.2|Muse Spark 1.2|1048576||131072
meta|muse-spark-1.2-contributor|Muse Spark 1.2 Contributor|1048576||131072
meta|muse-spark-1.3|Muse Spark 1.3|1048576||131072
meta|muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||131072
meta|muse-wonder-1.0|Muse Wonder|1048576||131072
minimax|MiniMax-M2||204800||131072
minimax|MiniMax-M2.1||204800||131072
minimax|MiniMax-M2.5||204800||131072
minimax|MiniMax-M2.5-highspeed||204800||131072
minimax|MiniMax-M2.7||204800||131072
minimax|MiniMax-M2.7-highspeed||204800||131072
minimax|MiniMax-M3||1000000||524288
minimax|MiniMax-M3.1-Flash||1000000||524288
minimax-cn|MiniMax-M2||204800||131072
minimax-cn|MiniMax-M2.1||204800||131072
minimax-cn|MiniMax-M2.5||204800||131072
minimax-cn|MiniMax-M2.5-highspeed||204800||131072
minimax-cn|MiniMax-M2.7||204800||131072
minimax-cn|MiniMax-M2.7-highspeed||204800||131072
minimax-cn|MiniMax-M3||1000000||524288
minimax-cn|MiniMax-M3.1-Flash||1000000||524288
minimax-cn-coding-plan|MiniMax-M2||204800||131072
minimax-cn-coding-plan|MiniMax-M2.1||204800||131072
minimax-cn-coding-plan|MiniMax-M2.5||204800||131072
minimax-cn-coding-plan|MiniMax-M2.5-highspeed||204800||131072
minimax-cn-coding-plan|MiniMax-M2.7||204800||131072
minimax-cn-coding-plan|MiniMax-M2.7-highspeed||204800||131072
minimax-cn-coding-plan|MiniMax-M3||1000000||524288
minimax-cn-coding-plan|MiniMax-M3.1-Flash||1000000||524288
minimax-cn-coding-plan|MiniMax-M3.1-Flash-Preview||1000000||512000
minimax-coding-plan|MiniMax-M2||204800||131072
minimax-coding-plan|MiniMax-M2.1||204800||131072
minimax-coding-plan|MiniMax-M2.5||204800||131072
minimax-coding-plan|MiniMax-M2.5-highspeed||204800||131072
minimax-coding-plan|MiniMax-M2.7||204800||131072
minimax-coding-plan|MiniMax-M2.7-highspeed||204800||131072
minimax-coding-plan|MiniMax-M3||1000000||524288
minimax-coding-plan|MiniMax-M3.1-Flash||1000000||524288
minimax-coding-plan|MiniMax-M3.1-Flash-Preview||1000000||512000
mistral|codestral-2508|Codestral 25.08|256000||8192
mistral|codestral-latest|Codestral (latest)|256000||4096
mistral|deepseek-v4-1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||128000
mistral|devstral-2512|Devstral 2|262144||262144
mistral|devstral-latest|Devstral 2|262144||262144
mistral|devstral-medium-latest|Devstral 2 (latest)|262144||262144
mistral|glm-5-2|GLM-5.2|1048576||131072
mistral|labs-devstral-small-2512|Devstral Small 2|256000||256000
mistral|labs-leanstral-1-5-1|Leanstral 1.5|262144||128000
mistral|magistral-medium-latest|Magistral Medium (latest)|262144||16384
mistral|ministral-14b-2512|Ministral 3 14B|262144||262144
mistral|ministral-3b-2512|Ministral 3 3B|131072||131072
mistral|ministral-3b-latest|Ministral 3B (latest)|131072||128000
mistral|ministral-8b-2512|Ministral 3 8B|262144||262144
mistral|ministral-8b-latest|Ministral 8B (latest)|262144||128000
mistral|mistral-embed|Mistral Embed|8000||3072
mistral|mistral-large-2512|Mistral Large 3|262144||262144
mistral|mistral-large-4|Mistral Large 4|1048576||262144
mistral|mistral-large-4-0-8|Mistral Large 4.0.8|1048576||262144
mistral|mistral-large-latest|Mistral Large (latest)|1048576||262144
mistral|mistral-medium-2505|Mistral Medium 3|131072||131072
mistral|mistral-medium-2508|Mistral Medium 3.1|262144||262144
mistral|mistral-medium-2604|Mistral Medium 3.5|262144||262144
mistral|mistral-medium-latest|Mistral Medium (latest)|262144||262144
mistral|mistral-small-2506|Mistral Small 3.2|128000||16384
mistral|mistral-small-2603|Mistral Small 4|262144||256000
mistral|mistral-small-latest|Mistral Small (latest)|262144||256000
mistral|open-mistral-nemo|Open Mistral Nemo|128000||128000
mistral|pixtral-12b|Pixtral 12B|128000||128000
mistral|voxtral-small-2507|Voxtral Small|32768||32000
mistral|voxtral-small-latest|Voxtral Small (latest)|32768||32000
mistral|zai-glm-5-2|GLM-5.2|1048576||131072
mistral|zai-glm-5-3|GLM-5.3|1048576||131072
mistral|zai-glm-5-3-flash|GLM-5.3-Flash|1048576||131072
mixlayer|qwen/qwen3.5-122b-a10b|Qwen3.5 122B A10B|262144||262144
mixlayer|qwen/qwen3.5-27b|Qwen3.5 27B|262144||262144
mixlayer|qwen/qwen3.5-35b-a3b|Qwen3.5 35B A3B|262144||262144
mixlayer|qwen/qwen3.5-397b-a17b|Qwen3.5 397B A17B|262144||262144
mixlayer|qwen/qwen3.5-9b|Qwen3.5 9B|262144||262144
moark|DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||384000
moark|DeepSeek-V4-Pro|DeepSeek V4 Pro|1000000||384000
moark|GLM-4.7||204800||131072
moark|GLM-5.3||1000000||131072
moark|Kimi-K2.6|Kimi K2.6|262144||262144
moark|MiniMax-M2.1||204800||131072
moark|MiniMax-M2.7||204800||131072
moark|Qwen3.6-Flash|Qwen3.6 Flash|1000000||65536
moark|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
moark|kimi-k3|Kimi K3|1048576||1048576
modal|Qwen/Qwen3.8-2.4T-A95B|Qwen3.8-Max|1010000||131072
modal|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1000000||384000
modal|meta-models/Muse-Spark-Open-816B-A42B|Muse Spark Open|1048576||131072
modal|moonshotai/Kimi-K3|Kimi K3|1048576||1048576
modal|nvidia/GLM-5.3-Flash-NVFP4|GLM-5.3-Flash|1000000||131072
modal|thinkingmachines/Inkling-NVFP4|Inkling|1048576||262144
modal|zai-org/GLM-5.3|GLM-5.3|1000000||131072
modal|zai-org/GLM-5.3-Flash|GLM 5.3 Flash|1000000||131072
model-oracle-ai|auto|Auto|1000000||128000
model-oracle-ai|claude-fable-5|Claude Fable 5|1000000||128000
model-oracle-ai|claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
model-oracle-ai|claude-opus-4.8|Claude Opus 4.8|1000000||128000
model-oracle-ai|claude-sonnet-5|Claude Sonnet 5|1000000||128000
model-oracle-ai|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
model-oracle-ai|glm-5.2|GLM-5.2|1000000||131072
model-oracle-ai|gpt-4.1|GPT-4.1|1047576||32768
model-oracle-ai|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
model-oracle-ai|gpt-5|GPT-5|400000|272000|128000
model-oracle-ai|gpt-5.4|GPT-5.4|1050000|922000|128000
model-oracle-ai|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
model-oracle-ai|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
model-oracle-ai|gpt-5.5|GPT-5.5|1050000|922000|128000
model-oracle-ai|o4-mini||200000||100000
modelis|claude-fable-5|Claude Fable 5|1000000||128000
modelis|claude-opus-4-8|Claude Opus 4.8|1000000||128000
modelis|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
modelis|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
modelis|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
modelis|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
modelis|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
modelis|qwen/qwen3.7-max|Qwen3.7 Max|1000000||131072
modelis|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
modelscope|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B A22B Instruct 2507|262144||131072
modelscope|Qwen/Qwen3-235B-A22B-Thinking-2507|Qwen3-235B-A22B-Thinking-2507|262144||131072
modelscope|Qwen/Qwen3-30B-A3B-Instruct-2507|Qwen3 30B A3B Instruct 2507|262144||16384
modelscope|Qwen/Qwen3-30B-A3B-Thinking-2507|Qwen3 30B A3B Thinking 2507|262144||32768
modelscope|Qwen/Qwen3-Coder-30B-A3B-Instruct|Qwen3 Coder 30B A3B Instruct|262144||65536
modelscope|ZhipuAI/GLM-4.5|GLM-4.5|131072||98304
modelscope|ZhipuAI/GLM-4.6|GLM-4.6|202752||98304
modular|MiniMaxAI/MiniMax-M3.1-Flash|MiniMax-M3.1-Flash|1048576||512000
modular|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
modular|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
modular|minimax/minimax-m3|MiniMax-M3|1048576||512000
moneo|Claude Haiku 5.5||200000||128000
moneo|MiniMax-M2.7:web|MiniMax M2.7 (Web)|198000||131072
moneo|deepseek-v4-1-flash-1017-uncensored|DeepSeek V4.1 Flash 1017 Uncensored|1000000||384000
moneo|deepseek-v4-flash:web|DeepSeek V4 Flash (Web)|1000000||384000
moneo|gemma-4-31b:web|Gemma 4 31B (Web)|256000||32768
moneo|gpt-oss-120b|GPT OSS 120B|128000||128000
moneo|kimi-k2.7-code:web|Kimi K2.7 Code (Web)|256000||256000
moneo|nvidia-nemotron-3-5-super-vl-120b-a12b|Nemotron 3.5 Super VL 120B|262144||8192
moneo|qwen3-235b:web|Qwen3 235B (Web)|128000||16384
moneo|qwen3-coder-480b-a35b-instruct|Qwen3-Coder 480B-A35B Instruct|256000||65536
moneo|z-ai-glm-5-3-flash|GLM 5.3 Flash|1000000||131072
moonshotai|kimi-k2.6|Kimi K2.6|262144||262144
moonshotai|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
moonshotai|kimi-k2.7-code-highspeed|Kimi K2.7 Code HighSpeed|262144||262144
moonshotai|kimi-k3|Kimi K3|1048576||1048576
moonshotai|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
moonshotai|kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
moonshotai-cn|kimi-k2.6|Kimi K2.6|262144||262144
moonshotai-cn|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
moonshotai-cn|kimi-k2.7-code-highspeed|Kimi K2.7 Code HighSpeed|262144||262144
moonshotai-cn|kimi-k3|Kimi K3|1048576||1048576
moonshotai-cn|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
moonshotai-cn|kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
morph|auto|Auto|32000||32000
morph|morph-dsv41flash|DeepSeek V4.1 Flash|1048576||1048576
morph|morph-dsv41flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
morph|morph-dsv4flash|DeepSeek V4 Flash 0731|1048576||1048576
morph|morph-glm52-744b|GLM-5.2|1048576||1048576
morph|morph-glm53-744b|GLM-5.3|1048576||1048576
morph|morph-glm53flash|GLM-5.3-Flash|1048576||1048576
morph|morph-kimik3|Kimi K3|1048576||1048576
morph|morph-kimik3-fast|Kimi K3 Fast|1048576||1048576
morph|morph-kimik31|Kimi K3.1 Pro|1048576||1048576
morph|morph-v3-fast|Morph V3 Fast|262144||131072
morph|morph-v3-large|Morph V3 Large|262144||131072
munito|aleph-alpha/kolibri-1|Kolibri 1|1048576||943718
munito|deepseek-ai/deepseek-v4-flash|DeepSeek V4 Flash 0731|1048576||943718
munito|deepseek-ai/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||943718
munito|qwen/qwen3.8-27b|Qwen3.8 27B|262144||235929
munito|zai-org/glm-5.3-flash|GLM-5.3-Flash|1048576||943718
munito-eu|aleph-alpha/kolibri-1|Kolibri 1|1048576||943718
munito-eu|deepseek-ai/deepseek-v4-flash|DeepSeek V4 Flash 0731|1048576||943718
munito-eu|qwen/qwen3.8-27b|Qwen3.8 27B|262144||235929
munito-eu|zai-org/glm-5.3-flash|GLM-5.3-Flash|1048576||943718
nan|deepseek-v4-flash|DeepSeek V4.1 Flash 1017|1000000||384000
nan|deepseek-v4-pro|DeepSeek V4 Pro 0813|1000000||384000
nan|gemma4|Gemma 4 26B A4B IT|262144||32768
nan|glm5.3|GLM-5.3|1000000||131072
nan|glm5.3-flash|GLM-5.3-Flash|1000000||131072
nan|hy4|Hy4|1048576|983010|65536
nan|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
nan|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
nan|qwen3.6|Qwen3.6 35B-A3B|262144||65536
nan|qwen3.8-flash|Qwen3.8 Flash|1048576||131072
nan|qwen3.8-max|Qwen3.8 Max|1000000||131072
nano-gpt|Doctor-Shotgun/MS3.2-24B-Magnum-Diamond|MS3.2 24B Magnum Diamond|32768|32768|32768
nano-gpt|EVA-UNIT-01/EVA-LLaMA-3.33-70B-v0.0|EVA Llama 3.33 70B|32768|32768|16384
nano-gpt|EVA-UNIT-01/EVA-LLaMA-3.33-70B-v0.1|EVA-LLaMA-3.33-70B-v0.1|32768|32768|16384
nano-gpt|EVA-UNIT-01/EVA-Qwen2.5-32B-v0.2|EVA-Qwen2.5-32B-v0.2|16384|16384|8192
nano-gpt|EVA-UNIT-01/EVA-Qwen2.5-72B-v0.2|EVA-Qwen2.5-72B-v0.2|16384|16384|8192
nano-gpt|Envoid/Llama-3.05-NT-Storybreaker-Ministral-70B|Llama 3.05 Storybreaker Ministral 70b|16384|16384|8192
nano-gpt|Envoid/Llama-3.05-Nemotron-Tenyxchat-Storybreaker-70B|Nemotron Tenyxchat Storybreaker 70b|16384|16384|8192
nano-gpt|GLM-4.6-Derestricted-v5|GLM 4.6 Derestricted v5|131072|131072|8192
nano-gpt|GalrionSoftworks/MN-LooseCannon-12B-v1|MN-LooseCannon-12B-v1|16384|16384|8192
nano-gpt|Gemma-4-26B-A4B-MeroMero|Gemma 4 26B A4B MeroMero|262144|262144|32768
nano-gpt|Gemma-4-26B-A4B-MeroMero:thinking|Gemma 4 26B A4B MeroMero Thinking|262144|262144|32768
nano-gpt|Gemma-4-31B-Agares-v1|Gemma 4 31B Agares v1|262144|262144|262144
nano-gpt|Gemma-4-31B-Animus-V14.1|Gemma 4 31B Animus V14.1|262144|262144|262144
nano-gpt|Gemma-4-31B-AssGuard|Gemma 4 31B AssGuard|262144|262144|262144
nano-gpt|Gemma-4-31B-Claude-4.6-Opus-Reasoning-Distilled|Gemma 4 31B Claude 4.6 Opus Reasoning Distilled|262144|262144|16384
nano-gpt|Gemma-4-31B-Cognitive-Unshackled|Gemma 4 31B Cognitive Unshackled|262144|262144|16384
nano-gpt|Gemma-4-31B-Dark-Gemistry|Gemma 4 31B Dark Gemistry|262144|262144|262144
nano-gpt|Gemma-4-31B-DarkIdol|Gemma 4 31B DarkIdol|262144|262144|16384
nano-gpt|Gemma-4-31B-Fabled|Gemma 4 31B Fabled (ArliAI)|262144|262144|262144
nano-gpt|Gemma-4-31B-GarnetV2|Gemma 4 31B Garnet V2|262144|262144|16384
nano-gpt|Gemma-4-31B-Gembrain-X-Core|Gemma 4 31B Gembrain X Core|262144|262144|262144
nano-gpt|Gemma-4-31B-Gembrain-uncensored-heretic|Gemma 4 31B Gembrain Uncensored Heretic|262144|262144|262144
nano-gpt|Gemma-4-31B-Isometry-RP|Gemma 4 31B Isometry RP|262144|262144|262144
nano-gpt|Gemma-4-31B-K1-v5|Gemma 4 31B K1 v5|262144|262144|262144
nano-gpt|Gemma-4-31B-MeroMero|Gemma 4 31B MeroMero|262144|262144|262144
nano-gpt|Gemma-4-31B-MeroMero-v2|Gemma 4 31B MeroMero v2|262144|262144|32768
nano-gpt|Gemma-4-31B-MeroMero-v2:thinking|Gemma 4 31B MeroMero v2 Thinking|262144|262144|32768
nano-gpt|Gemma-4-31B-Novelist|Gemma 4 31B Novelist (ArliAI)|262144|262144|262144
nano-gpt|Gemma-4-31B-Queen|Gemma 4 31B Queen|262144|262144|16384
nano-gpt|Gemma-4-31B-SDFT-Heretic-RP|Gemma 4 31B SDFT Heretic RP|262144|262144|262144
nano-gpt|Gemma-4-31B-StyleTune|Gemma 4 31B StyleTune|262144|262144|262144
nano-gpt|Gryphe/MythoMax-L2-13b|MythoMax 13B|4096|4096|3686
nano-gpt|LLM360/K2-Think|K2-Think|128000|128000|32768
nano-gpt|LatitudeGames/Wayfarer-Large-70B-Llama-3.3|Llama 3.3 70B Wayfarer|32768|32768|16384
nano-gpt|Meta-Llama-3-1-8B-Instruct-FP8|Llama 3.1 8B (decentralized)|128000|128000|16384
nano-gpt|NeverSleep/Lumimaid-v0.2-70B|Lumimaid v0.2|16384|16384|8192
nano-gpt|Qwen3.5-27B-Blossom-V6.4-Derestricted|Qwen3.5 27B Blossom V6.4 Derestricted|262144|262144|262144
nano-gpt|Qwen3.5-27B-BlueStar-v3-Derestricted|Qwen3.5 27B BlueStar v3 Derestricted|262144|262144|16384
nano-gpt|Qwen3.5-27B-Claude-4.6-Opus-Reasoning-Distilled-Derestricted|Qwen3.5 27B Claude 4.6 Opus Reasoning Distilled Derestricted|262144|262144|262144
nano-gpt|Qwen3.5-27B-Claude-4.6-Opus-Reasoning-Distilled-Derestricted-Lite|Qwen3.5 27B Claude 4.6 Opus Reasoning Distilled Derestricted Lite|262144|262144|262144
nano-gpt|Qwen3.5-27B-Queen-Derestricted|Qwen3.5 27B Queen Derestricted|262144|262144|16384
nano-gpt|ReadyArt/MS3.2-The-Omega-Directive-24B-Unslop-v2.0|Omega Directive 24B Unslop v2.0|32768|32768|32768
nano-gpt|Salesforce/Llama-xLAM-2-70b-fc-r|Llama-xLAM-2 70B fc-r|128000|128000|16384
nano-gpt|Sao10K/L3-8B-Stheno-v3.2|Sao10K Stheno 8b|16384|16384|8192
nano-gpt|Sao10K/L3.1-70B-Euryale-v2.2|Llama 3.1 70B Euryale|20480|20480|16384
nano-gpt|Sao10K/L3.1-70B-Hanami-x1|Llama 3.1 70B Hanami|32768|32768|16384
nano-gpt|Sao10K/L3.3-70B-Euryale-v2.3|Llama 3.3 70B Euryale|20480|20480|16384
nano-gpt|Steelskull/L3.3-Cu-Mai-R1-70b|Llama 3.3 70B Cu Mai|32768|32768|16384
nano-gpt|Steelskull/L3.3-Electra-R1-70b|Steelskull Electra R1 70b|32768|32768|16384
nano-gpt|Steelskull/L3.3-MS-Nevoria-70b|Steelskull Nevoria 70b|32768|32768|16384
nano-gpt|Steelskull/L3.3-Nevoria-R1-70b|Steelskull Nevoria R1 70b|32768|32768|16384
nano-gpt|TEE/deepseek-v3.2|DeepSeek V3.2 TEE|164000|164000|65536
nano-gpt|TEE/deepseek-v4.1-flash|DeepSeek V4.1 Flash TEE|1048576|1048576|384000
nano-gpt|TEE/gemma-4-26b-a4b-uncensored|Gemma 4 26B A4B Uncensored TEE|65536|65536|65536
nano-gpt|TEE/gemma-4-31b-it|Gemma 4 31B IT TEE|262144|262144|262144
nano-gpt|TEE/gemma4-31b|Gemma 4 31B|262144|262144|131072
nano-gpt|TEE/gemma4-31b:thinking|Gemma 4 31B Thinking TEE|262144|262144|131072
nano-gpt|TEE/glm-5.1|GLM 5.1 TEE|202752|202752|65535
nano-gpt|TEE/glm-5.1-thinking|GLM 5.1 Thinking TEE|202752|202752|65535
nano-gpt|TEE/glm-5.2|GLM 5.2 TEE|1048576|1048576|131072
nano-gpt|TEE/glm-5.2:thinking|GLM 5.2 Thinking TEE|1048576|1048576|131072
nano-gpt|TEE/glm-5.3|GLM 5.3 TEE|1048576|1048576|131072
nano-gpt|TEE/glm-5.3-flash|GLM 5.3 Flash TEE|1048576|1048576|131072
nano-gpt|TEE/gpt-oss-120b|GPT-OSS 120B TEE|131072|131072|16384
nano-gpt|TEE/inkling-2-small|Inkling 2 Small TEE|524288|524288|131072
nano-gpt|TEE/kimi-k2.6|Kimi K2.6 TEE|262144|262144|65536
nano-gpt|TEE/kimi-k3|Kimi K3 TEE|1048576|1048576|65535
nano-gpt|TEE/kimi-k3.1-pro|Kimi K3.1 Pro TEE|262144|262144|262144
nano-gpt|TEE/llama3-3-70b|Llama 3.3 70B|128000|128000|16384
nano-gpt|TEE/qwen3.6-27b|Qwen3.6 27B TEE|262144|262144|65536
nano-gpt|TEE/qwen3.6-35b-a3b|Qwen3.6 35B A3B TEE|262144|262144|262144
nano-gpt|TEE/qwen3.8-27b|Qwen3.8 27B TEE|262144|262144|262144
nano-gpt|TheDrummer/Anubis-70B-v1|Anubis 70B v1|65536|65536|16384
nano-gpt|TheDrummer/Anubis-70B-v1.1|Anubis 70B v1.1|32768|32768|16384
nano-gpt|TheDrummer/Artemis-v1.1|TheDrummer/Artemis v1.1|262144|262144|32768
nano-gpt|TheDrummer/Cydonia-24B-v2|The Drummer Cydonia 24B v2|32768|32768|32768
nano-gpt|TheDrummer/Cydonia-24B-v4|The Drummer Cydonia 24B v4|32768|32768|32768
nano-gpt|TheDrummer/Cydonia-24B-v4.1|The Drummer Cydonia 24B v4.1|131072|131072|117964
nano-gpt|TheDrummer/Cydonia-24B-v4.3|The Drummer Cydonia 24B v4.3|65536|65536|32768
nano-gpt|TheDrummer/Magidonia-24B-v4.3|The Drummer Magidonia 24B v4.3|32768|32768|32768
nano-gpt|TheDrummer/Rocinante-12B-v1.1|Rocinante 12b|16384|16384|8192
nano-gpt|TheDrummer/UnslopNemo-12B-v4.1|UnslopNemo 12b v4|8192|8192|8192
nano-gpt|TheDrummer/artemis-31b-v1.2|Artemis 31B v1.2|65536|65536|8192
nano-gpt|TheDrummer/skyfall-36b-v2|TheDrummer Skyfall 36B V2|32768|32768|29491
nano-gpt|VongolaChouko/Starcannon-Unleashed-12B-v1.0|Mistral Nemo Starcannon 12b v1|16384|16384|8192
nano-gpt|abacusai/Dracarys-72B-Instruct|Llama 3.1 70B Dracarys 2|32768|32768|8192
nano-gpt|abliteration-ai/abliterated-model|Abliterated Model|262144|262144|262134
nano-gpt|abliteration-ai/abliterated-model-large|Abliterated Model Large|1000000|1000000|999990
nano-gpt|abliteration-ai/abliterated-model-large-flash|Abliterated Large Flash|1048576|1048576|262144
nano-gpt|abliteration-ai/abliterated-model-large-v2|Abliterated Model Large V2|1000000|1000000|999990
nano-gpt|aion-labs/aion-2.0|AionLabs: Aion-2.0|131072|131072|32768
nano-gpt|aion-labs/aion-3.0|AionLabs: Aion 3.0|131072|131072|32768
nano-gpt|aion-labs/aion-3.0-mini|AionLabs: Aion 3.0 Mini|131072|131072|32768
nano-gpt|aion-labs/aion-3.5|AionLabs: Aion 3.5|262144|262144|32768
nano-gpt|aion-labs/aion-3.5-mini|AionLabs: Aion 3.5 Mini|262144|262144|32768
nano-gpt|aion-labs/aion-rp-llama-3.1-8b|Llama 3.1 8b (uncensored)|32768|32768|16384
nano-gpt|aisingapore/gemma-sea-lion-v4-27b-it|Gemma SEA-LION v4 27B|131072|131072|128000
nano-gpt|aisingapore/qwen-sea-lion-v4-32b-it|Qwen SEA-LION v4 32B|131072|131072|131072
nano-gpt|aleph-alpha/kolibri-1|Kolibri 1|1048576|1048576|943718
nano-gpt|amazon/nova-2-lite-v1|Amazon Nova 2 Lite|1000000|1000000|65535
nano-gpt|amazon/nova-lite-v1|Amazon Nova Lite 1.0|300000|300000|5120
nano-gpt|amazon/nova-pro-v1|Amazon Nova Pro 1.0|300000|300000|32000
nano-gpt|anthracite-org/magnum-v2-72b|Magnum V2 72B|16384|16384|8192
nano-gpt|anthracite-org/magnum-v4-72b|Magnum v4 72B|16384|16384|8192
nano-gpt|anthropic/claude-fable-5|Claude Fable 5|1000000|1000000|128000
nano-gpt|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000|1000000|128000
nano-gpt|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000|1000000|128000
nano-gpt|anthropic/claude-fable-latest|Claude Fable Latest|1000000|1000000|128000
nano-gpt|anthropic/claude-haiku-4.5|Claude Haiku 4.5|200000|200000|64000
nano-gpt|anthropic/claude-haiku-4.5:thinking|Claude Haiku 4.5 Thinking|200000|200000|64000
nano-gpt|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000|1000000|128000
nano-gpt|anthropic/claude-haiku-latest|Claude Haiku Latest|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.1|Claude 4.1 Opus|200000|200000|32000
nano-gpt|anthropic/claude-opus-4.1:thinking|Claude 4.1 Opus Thinking|200000|200000|32000
nano-gpt|anthropic/claude-opus-4.1:thinking:1024|Claude 4.1 Opus Thinking (1K)|200000|200000|32000
nano-gpt|anthropic/claude-opus-4.1:thinking:32768|Claude 4.1 Opus Thinking (32K)|200000|200000|32000
nano-gpt|anthropic/claude-opus-4.1:thinking:8192|Claude 4.1 Opus Thinking (8K)|200000|200000|32000
nano-gpt|anthropic/claude-opus-4.5|Claude 4.5 Opus|200000|200000|64000
nano-gpt|anthropic/claude-opus-4.5:thinking|Claude 4.5 Opus Thinking|200000|200000|64000
nano-gpt|anthropic/claude-opus-4.6|Claude 4.6 Opus|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.6:thinking|Claude 4.6 Opus Thinking|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.6:thinking:low|Claude 4.6 Opus Thinking Low|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.6:thinking:max|Claude 4.6 Opus Thinking Max|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.6:thinking:medium|Claude 4.6 Opus Thinking Medium|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.7|Claude 4.7 Opus|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.7:thinking|Claude 4.7 Opus Thinking|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-4.8:thinking|Claude Opus 4.8 Thinking|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-5|Claude Opus 5|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000|1000000|128000
nano-gpt|anthropic/claude-opus-latest|Claude Opus Latest|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5|200000|200000|64000
nano-gpt|anthropic/claude-sonnet-4.5:thinking|Claude Sonnet 4.5 Thinking|200000|200000|64000
nano-gpt|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-4.6:thinking|Claude Sonnet 4.6 Thinking|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-5.5:thinking|Claude Sonnet 5.5 Thinking|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-5:thinking|Claude Sonnet 5 Thinking|1000000|1000000|128000
nano-gpt|anthropic/claude-sonnet-latest|Claude Sonnet Latest|1000000|1000000|128000
nano-gpt|auto-model|Auto model|1000000|1000000|1000000
nano-gpt|auto-model-basic|Auto model (Basic)|1000000|1000000|1000000
nano-gpt|auto-model-premium|Auto model (Premium)|1000000|1000000|1000000
nano-gpt|auto-model-standard|Auto model (Standard)|1000000|1000000|1000000
nano-gpt|baidu/ernie-light-dt-1.0-intl|ERNIE Light DT 1.0 (Intl)|1024000|1024000|131072
nano-gpt|baseten/Kimi-K2-Instruct-FP4|Kimi K2 0711 Instruct FP4|131072|131072|131072
nano-gpt|bytedance-seed/seed-2-1-turbo|ByteDance Seed 2.1 Turbo|262144|262144|235929
nano-gpt|bytedance-seed/seed-2.0-code|ByteDance Seed 2.0 Code|262144|262144|131072
nano-gpt|bytedance-seed/seed-2.0-lite|ByteDance Seed 2.0 Lite|262144|262144|131072
nano-gpt|bytedance/doubao-seed-character|Doubao Seed Character|128000|128000|32768
nano-gpt|celeris-1|Celeris 1|8192|8192|8192
nano-gpt|claw-high|Claw High|1048576|1048576|131072
nano-gpt|claw-low|Claw Low|1048576|1048576|131072
nano-gpt|claw-medium|Claw Medium|1048576|1048576|131072
nano-gpt|cohere/command-r-plus-08-2024|Cohere: Command R+|128000|128000|4096
nano-gpt|command-a-reasoning-08-2025|Cohere Command A (08/2025)|256000|256000|8192
nano-gpt|deepcogito/cogito-v1-preview-qwen-32B|Cogito v1 Preview Qwen 32B|128000|128000|32768
nano-gpt|deepseek-ai/DeepSeek-R1-0528|DeepSeek R1 0528|163840|163840|32768
nano-gpt|deepseek-ai/DeepSeek-V3.1|DeepSeek V3.1|128000|128000|65536
nano-gpt|deepseek-ai/DeepSeek-V3.1-Terminus|DeepSeek V3.1 Terminus|128000|128000|65536
nano-gpt|deepseek-ai/DeepSeek-V3.1-Terminus:thinking|DeepSeek V3.1 Terminus (Thinking)|128000|128000|65536
nano-gpt|deepseek-ai/DeepSeek-V3.1:thinking|DeepSeek V3.1 Thinking|128000|128000|65536
nano-gpt|deepseek-ai/deepseek-v3.2-exp|DeepSeek V3.2 Exp|163840|163840|65536
nano-gpt|deepseek-ai/deepseek-v3.2-exp-thinking|DeepSeek V3.2 Exp Thinking|163840|163840|65536
nano-gpt|deepseek-chat|DeepSeek V3/Deepseek Chat|128000|128000|8192
nano-gpt|deepseek-v3-0324|DeepSeek Chat 0324|128000|128000|8192
nano-gpt|deepseek/deepseek-latest|DeepSeek Latest|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v3.2|DeepSeek V3.2|163000|163000|65536
nano-gpt|deepseek/deepseek-v3.2:thinking|DeepSeek V3.2 Thinking|163000|163000|65536
nano-gpt|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-flash-0423|DeepSeek V4 Flash 0423|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-flash-0423:thinking|DeepSeek V4 Flash 0423 (Thinking)|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576|1048576|131072
nano-gpt|deepseek/deepseek-v4-flash-0731:thinking|DeepSeek V4 Flash 0731 (Thinking)|1048576|1048576|131072
nano-gpt|deepseek/deepseek-v4-flash-latest|DeepSeek V4 Flash Latest|1048576|1048576|393216
nano-gpt|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-flash:thinking|DeepSeek V4 Flash (Thinking)|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-pro-0813:thinking|DeepSeek V4 Pro 0813 Thinking|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-pro-20260423|DeepSeek V4 Pro (April preview)|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4-pro-20260423:thinking|DeepSeek V4 Pro (April preview, Thinking)|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576|1048576|384000
nano-gpt|deepseek/deepseek-v4.1-flash-0910-uncensored|DeepSeek V4.1 Flash 0910 Uncensored|524288|524288|32768
nano-gpt|deepseek/deepseek-v4.1-flash-0910-uncensored:thinking|DeepSeek V4.1 Flash 0910 Uncensored Thinking|524288|524288|32768
nano-gpt|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576|1048576|393216
nano-gpt|deepseek/deepseek-v4.1-flash-1017-abliterated|DeepSeek V4.1 Flash 1017 Abliterated|1000000|1000000|131072
nano-gpt|deepseek/deepseek-v4.1-flash-1017-abliterated:thinking|DeepSeek V4.1 Flash 1017 Abliterated Thinking|1000000|1000000|131072
nano-gpt|deepseek/deepseek-v4.1-flash-1017-uncensored|DeepSeek V4.1 Flash 1017 Uncensored|1048576|1048576|65536
nano-gpt|deepseek/deepseek-v4.1-flash-1017-uncensored:thinking|DeepSeek V4.1 Flash 1017 Uncensored Thinking|1048576|1048576|65536
nano-gpt|deepseek/deepseek-v4.1-flash-1017:thinking|DeepSeek V4.1 Flash 1017 Thinking|1048576|1048576|393216
nano-gpt|deepseek/deepseek-v4.1-flash-uncensored|DeepSeek V4.1 Flash Uncensored|1048576|1048576|65536
nano-gpt|deepseek/deepseek-v4.1-flash-uncensored:thinking|DeepSeek V4.1 Flash Uncensored Thinking|1048576|1048576|65536
nano-gpt|deepseek/deepseek-v4.1-flash:thinking|DeepSeek V4.1 Flash Thinking|1048576|1048576|384000
nano-gpt|doubao-seed-2-0-code-preview-260215|Doubao Seed 2.0 Code Preview|256000|256000|128000
nano-gpt|doubao-seed-2-0-lite-260215|Doubao Seed 2.0 Lite|256000|256000|32000
nano-gpt|doubao-seed-2-0-mini-260215|Doubao Seed 2.0 Mini|256000|256000|32000
nano-gpt|doubao-seed-2-0-pro-260215|Doubao Seed 2.0 Pro|256000|256000|128000
nano-gpt|elorian/glimpse|Elorian Glimpse|262144|262144|256000
nano-gpt|failspy/Meta-Llama-3-70B-Instruct-abliterated-v3.5|Llama 3 70B abliterated|8192|8192|8192
nano-gpt|fastgpt|Web Answer|32768|32768|32768
nano-gpt|featherless-ai/Qwerky-72B|Qwerky 72B|32000|32000|8192
nano-gpt|fireworks/ember-1|Ember 1|1048576|1048576|131072
nano-gpt|gemini-2.5-flash|Gemini 2.5 Flash|1048576|1048576|65536
nano-gpt|gemini-2.5-flash-lite|Gemini 2.5 Flash Lite|1048576|1048576|65536
nano-gpt|gemini-2.5-flash-nothinking|Gemini 2.5 Flash (No Thinking)|1048576|1048576|65536
nano-gpt|gemini-2.5-pro|Gemini 2.5 Pro|1048576|1048576|65536
nano-gpt|gemini-2.5-pro-preview-06-05|Gemini 2.5 Pro Preview 0605|1048576|1048576|65536
nano-gpt|gemini-3-pro-image-preview|Gemini 3 Pro Image|65536|65536|32768
nano-gpt|gemma-4-12b-it|Gemma 4 12B Instruct|131072|131072|32768
nano-gpt|gemma-4-12b-it-semancer|Gemma 4 12B Semancer|131072|131072|32768
nano-gpt|gemma-4-12b-it-starry-ocean|Gemma 4 12B Starry Ocean|131072|131072|131072
nano-gpt|gemma-4-12b-it-station-keeper|Gemma 4 12B StationKeeper|131072|131072|32768
nano-gpt|gemma-4-26b-a4b-it-chimerax|Chimera X|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-chimeraxheretic|Gemma 4 26B A4B Chimera X Heretic|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-darksoul|Dark Soul|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-luminous|Luminous Mirror|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-moonlight|Moonlight Dusk|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-musica|Musica|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-opusdistill|Opus Distill|262144|262144|32768
nano-gpt|gemma-4-26b-a4b-it-shadowsiren|Shadow Siren|262144|262144|32768
nano-gpt|gemma-4-31b-it-darkidol|DarkIdol|262144|262144|32768
nano-gpt|gemma-4-31b-it-fabled|Fabled|262144|262144|32768
nano-gpt|gemma-4-31b-it-garnet|Garnet|262144|262144|32768
nano-gpt|gemma-4-31b-it-gembrain|Gembrain|262144|262144|32768
nano-gpt|gemma-4-31b-it-gemsicle|Gemsicle|262144|262144|32768
nano-gpt|gemma-4-31b-it-isometry|Isometry|262144|262144|32768
nano-gpt|gemma-4-31b-it-novelist|Novelist|262144|262144|32768
nano-gpt|gemma-4-31b-it-scarlet|Gemma 4 31B Scarlet|262144|262144|32768
nano-gpt|google/diffusiongemma|DiffusionGemma|262144|262144|32768
nano-gpt|google/gemini-3-flash-preview|Gemini 3 Flash (Preview)|1048576|1048576|65536
nano-gpt|google/gemini-3-flash-preview-thinking|Gemini 3 Flash Thinking|1048576|1048576|65536
nano-gpt|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576|1048576|65536
nano-gpt|google/gemini-3.1-pro-preview|Gemini 3.1 Pro (Preview)|1048576|1048576|65536
nano-gpt|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro (Preview Custom Tools)|1048576|1048576|65536
nano-gpt|google/gemini-3.1-pro-preview-high|Gemini 3.1 Pro (Preview High)|1048576|1048576|65536
nano-gpt|google/gemini-3.1-pro-preview-low|Gemini 3.1 Pro (Preview Low)|1048576|1048576|65536
nano-gpt|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576|1048576|65536
nano-gpt|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576|1048576|65536
nano-gpt|google/gemini-3.5-flash-thinking|Gemini 3.5 Flash Thinking|1048576|1048576|65536
nano-gpt|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576|1048576|65536
nano-gpt|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576|1048576|65536
nano-gpt|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576|1048576|65536
nano-gpt|google/gemini-4-argon|Gemini 4 Argon|1048576|1048576|65536
nano-gpt|google/gemini-4-carbon|Gemini 4 Carbon|1048576|1048576|32768
nano-gpt|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576|1048576|65536
nano-gpt|google/gemini-flash-latest|Gemini Flash Latest|1048576|1048576|65536
nano-gpt|google/gemini-flash-lite-latest|Gemini Flash Lite Latest|1048576|1048576|65536
nano-gpt|google/gemini-pro-latest|Gemini Pro Latest|1048576|1048576|65536
nano-gpt|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B|262144|262144|131072
nano-gpt|google/gemma-4-26b-a4b-it-cybersecurity|Gemma 4 26B A4B Cybersecurity|262144|262144|32768
nano-gpt|google/gemma-4-26b-a4b-it:thinking|Gemma 4 26B A4B Thinking|262144|262144|131072
nano-gpt|google/gemma-4-31b-it|Gemma 4 31B|262144|262144|131072
nano-gpt|google/gemma-4-31b-it:thinking|Gemma 4 31B Thinking|262144|262144|131072
nano-gpt|google/gemma4-31b-splituntied|Gemma 4 31B Split-Untied|32768|32768|32768
nano-gpt|heabsy/cyberheabsy|CyberHeabsy|1048576|1048576|65536
nano-gpt|heabsy/qwen3.8-27b-uncensored-fast|Qwen 3.8 27B Uncensored Fast by Heabsy|1048576|1048576|235929
nano-gpt|hermes-high|Hermes High|1048576|1048576|131072
nano-gpt|hermes-low|Hermes Low|1048576|1048576|131072
nano-gpt|hermes-medium|Hermes Medium|1048576|1048576|131072
nano-gpt|holo3-35b-a3b|Holo3-35B-A3B|65536|65536|8192
nano-gpt|holo3-35b-a3b:thinking|Holo3-35B-A3B Thinking|65536|65536|8192
nano-gpt|huihui-ai/DeepSeek-R1-Distill-Llama-70B-abliterated|DeepSeek R1 Llama 70B Abliterated|16384|16384|8192
nano-gpt|huihui-ai/DeepSeek-R1-Distill-Qwen-32B-abliterated|DeepSeek R1 Qwen Abliterated|16384|16384|8192
nano-gpt|huihui-ai/Llama-3.3-70B-Instruct-abliterated|Llama 3.3 70B Instruct abliterated|32768|32768|16384
nano-gpt|huihui-ai/Qwen2.5-32B-Instruct-abliterated|Qwen 2.5 32B Abliterated|32768|32768|8192
nano-gpt|hyperresearch/ousia-1|Ousia 1|128000|128000|32000
nano-gpt|ibm-granite/granite-4.2-8b|Granite 4.2 8B|131072|131072|117964
nano-gpt|inception/mercury-2.5-preview|Mercury 2.5 Preview|260000|260000|65536
nano-gpt|inception/mercury-3|Mercury 3|1000000|1000000|131072
nano-gpt|inclusionai/ling-3.0-flash|Ling 3.0 Flash|262144|262144|32768
nano-gpt|inclusionai/ling-3.0-flash-vl|Ling 3.0 Flash VL|262144|262144|32768
nano-gpt|inclusionai/ling-3.0-flash:thinking|Ling 3.0 Flash Thinking|262144|262144|32768
nano-gpt|inclusionai/ling-3.0-tiny|Ling 3.0 Tiny|262144|262144|32768
nano-gpt|inclusionai/ling-3.0-tiny:thinking|Ling 3.0 Tiny Thinking|262144|262144|32768
nano-gpt|inclusionai/ling-3.1-flash|Ling 3.1 Flash|262144|262144|32768
nano-gpt|inference-net/schematron-v2-small|Schematron V2 Small|128000|128000|4096
nano-gpt|inference-net/schematron-v2-turbo|Schematron V2 Turbo|128000|128000|8192
nano-gpt|inflatebot/MN-12B-Mag-Mell-R1|Mag Mell R1|16384|16384|8192
nano-gpt|kimi-k2-instruct-fast|Kimi K2 0711 Fast|131072|131072|16384
nano-gpt|kitani/clover-2|Clover 2|200000|200000|8192
nano-gpt|kitani/clover-2:thinking|Clover 2 Thinking|200000|200000|8192
nano-gpt|lightonai/LightOnOCR-2-1B|LightOnOCR 2|32768|32768|8192
nano-gpt|liquid/lfm-2.5-2.6b|LFM2.5 2.6B|128000|128000|32768
nano-gpt|liquid/lfm-2.5-24b-a2b|LFM2.5 24B A2B|128000|128000|8192
nano-gpt|liquid/lfm-3-1.7b|LFM3 1.7B|262144|262144|8192
nano-gpt|longcat-2.0|LongCat 2.0|1000000|1000000|131072
nano-gpt|longcat-2.0:thinking|LongCat 2.0 Thinking|1000000|1000000|131072
nano-gpt|lyber/deepseek-v4.1-flash-1017-abliterated|DeepSeek V4.1 Flash 1017 Abliterated (Lyber)|1048576|1048576|126976
nano-gpt|lyber/kimi-k3.1-pro-abliterated|Kimi K3.1 Pro Abliterated (Lyber)|1048576|1048576|1048576
nano-gpt|meganova-ai/manta-flash-1.0|Manta Flash 1.0|16384|16384|16384
nano-gpt|meganova-ai/manta-mini-1.0|Manta Mini 1.0|8192|8192|8192
nano-gpt|meganova-ai/manta-pro-1.0|Manta Pro 1.0|65536|65536|32768
nano-gpt|meituan/longcat-2.5-preview|LongCat 2.5 Preview|1000000|1000000|131072
nano-gpt|mercury-2|Mercury 2|128000|128000|50000
nano-gpt|mercury-coder-small|Mercury Coder Small|32768|32768|16384
nano-gpt|meta-llama/llama-3.1-8b-instruct|Llama 3.1 8b Instruct|131072|131072|16384
nano-gpt|meta-llama/llama-3.2-3b-instruct|Llama 3.2 3b Instruct|131072|131072|8192
nano-gpt|meta-llama/llama-3.3-70b-instruct|Llama 3.3 70b Instruct|131072|131072|16384
nano-gpt|meta-llama/llama-4-maverick|Llama 4 Maverick|1048576|1048576|65536
nano-gpt|meta-llama/llama-4-scout|Llama 4 Scout|328000|328000|65536
nano-gpt|meta/muse-ember|Muse Ember|1048576|1048576|1048576
nano-gpt|meta/muse-glimmer-30b|Muse Glimmer 30B|131072|131072|117964
nano-gpt|meta/muse-spark-1.1|Muse Spark 1.1|1000000|1000000|65536
nano-gpt|meta/muse-spark-1.2|Muse Spark 1.2|1000000|1000000|65536
nano-gpt|meta/muse-spark-1.2-contributor|Muse Spark 1.2 Contributor (Data Used for Training)|1000000|1000000|65536
nano-gpt|meta/muse-spark-1.3|Muse Spark 1.3|1048576|1048576|943718
nano-gpt|meta/muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576|1048576|943718
nano-gpt|meta/muse-spark-open|Muse Spark Open|1048576|1048576|131072
nano-gpt|meta/muse-wonder|Muse Wonder|1048576|1048576|1048576
nano-gpt|microsoft/wizardlm-2-8x22b|WizardLM-2 8x22B|65536|65536|8192
nano-gpt|minimax/minimax-01|MiniMax 01|1000192|1000192|16384
nano-gpt|minimax/minimax-latest|MiniMax Latest|512000|512000|80000
nano-gpt|minimax/minimax-m2|MiniMax M2|200000|200000|131072
nano-gpt|minimax/minimax-m2.1|MiniMax M2.1|200000|200000|131072
nano-gpt|minimax/minimax-m2.5|MiniMax M2.5|204800|204800|131072
nano-gpt|minimax/minimax-m2.7|MiniMax M2.7|204800|204800|131072
nano-gpt|minimax/minimax-m2.7-turbo|MiniMax M2.7 Turbo|204800|204800|131072
nano-gpt|minimax/minimax-m3|MiniMax M3|512000|512000|80000
nano-gpt|minimax/minimax-m3.1-flash|MiniMax M3.1 Flash|1048576|1048576|524288
nano-gpt|minimax/minimax-m3:thinking|MiniMax M3 Thinking|512000|512000|80000
nano-gpt|mistral-code-agent-latest|Mistral Code Agent Latest|262144|262144|32768
nano-gpt|mistral-code-latest|Mistral Code Latest|256000|256000|32768
nano-gpt|mistralai/codestral-2508|Codestral 2508|256000|256000|32768
nano-gpt|mistralai/devstral-2-123b-instruct-2512|Devstral 2 123B|262144|262144|65536
nano-gpt|mistralai/devstral-small-2505|Mistral Devstral Small 2505|32768|32768|8192
nano-gpt|mistralai/ministral-14b-2512|Ministral 14B|262144|262144|32768
nano-gpt|mistralai/ministral-14b-instruct-2512|Ministral 3 14B|262144|262144|32768
nano-gpt|mistralai/ministral-3b-2512|Ministral 3B|131072|131072|32768
nano-gpt|mistralai/ministral-8b-2512|Ministral 8B|262144|262144|32768
nano-gpt|mistralai/mistral-large|Mistral Large 2411|128000|128000|102400
nano-gpt|mistralai/mistral-large-4|Mistral Large 4|524288|524288|262144
nano-gpt|mistralai/mistral-medium-3|Mistral Medium 3|131072|131072|32768
nano-gpt|mistralai/mistral-medium-3.1|Mistral Medium 3.1|131072|131072|32768
nano-gpt|mistralai/mistral-medium-3.5|Mistral Medium 3.5|256000|256000|32768
nano-gpt|mistralai/mistral-medium-3.5:thinking|Mistral Medium 3.5 Thinking|256000|256000|32768
nano-gpt|mistralai/mistral-nemo-instruct-2407|Mistral Nemo|16384|16384|8192
nano-gpt|mistralai/mistral-saba|Mistral Saba|32768|32768|26214
nano-gpt|mistralai/mistral-small-24b-instruct-2501|Mistral Small 24B|32768|32768|8192
nano-gpt|mistralai/mistral-small-3.1-24b-instruct|Mistral Small 3.1 24B (2503)|128000|128000|102400
nano-gpt|mistralai/mistral-small-3.2-24b-instruct|Mistral Small 3.2 24B (2506)|128000|128000|16384
nano-gpt|mistralai/mistral-small-4-119b-2603|Mistral Small 4 119B|262144|262144|16384
nano-gpt|mistralai/mistral-small-4-119b-2603:thinking|Mistral Small 4 119B Thinking|262144|262144|16384
nano-gpt|mistralai/mixtral-8x22b-instruct-v0.1|Mixtral 8x22B|65536|65536|52428
nano-gpt|mlabonne/NeuralDaredevil-8B-abliterated|Neural Daredevil 8B abliterated|8192|8192|8192
nano-gpt|moondream/moondream3-preview|Moondream 3 Preview|32000|32000|4096
nano-gpt|moondream/moondream3.1-9b-a2b|Moondream 3.1 9B A2B|32000|32000|4096
nano-gpt|moonshotai/Kimi-K2-Instruct-0905|Kimi K2 0905|262144|262144|100352
nano-gpt|moonshotai/kimi-k2-instruct|Kimi K2 Instruct|256000|256000|8192
nano-gpt|moonshotai/kimi-k2-instruct-0711|Kimi K2 0711|128000|128000|8192
nano-gpt|moonshotai/kimi-k2-thinking|Kimi K2 Thinking|262144|262144|98304
nano-gpt|moonshotai/kimi-k2.5|Kimi K2.5|262144|262144|65536
nano-gpt|moonshotai/kimi-k2.5:thinking|Kimi K2.5 Thinking|262144|262144|65536
nano-gpt|moonshotai/kimi-k2.6|Kimi K2.6|262144|262144|65536
nano-gpt|moonshotai/kimi-k2.6:thinking|Kimi K2.6 Thinking|262144|262144|65536
nano-gpt|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144|262144|65536
nano-gpt|moonshotai/kimi-k2.7-code-highspeed|Kimi K2.7 Code High-Speed|262144|262144|65536
nano-gpt|moonshotai/kimi-k3|Kimi K3|1048576|1048576|943718
nano-gpt|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576|1048576|1048576
nano-gpt|moonshotai/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576|1048576|1048576
nano-gpt|moonshotai/kimi-latest|Kimi Latest|1048576|1048576|943718
nano-gpt|nano-gpt-help|NanoGPT Help|6000|6000|512
nano-gpt|nanogpt/coding-router|Coding Router|1000000|1000000|128000
nano-gpt|nanogpt/coding-router:high|Coding Router High|1000000|1000000|128000
nano-gpt|nanogpt/coding-router:low|Coding Router Low|1000000|1000000|128000
nano-gpt|nanogpt/coding-router:max|Coding Router Max|1000000|1000000|128000
nano-gpt|nanogpt/coding-router:medium|Coding Router Medium|1000000|1000000|128000
nano-gpt|nex-agi/nex-n2.5-mini|Nex N2.5 Mini|262144|262144|262144
nano-gpt|nex-agi/nex-n2.5-pro|Nex N2.5 Pro|262144|262144|262144
nano-gpt|nex-agi/nex-n2.6|Nex N2.6|262144|262144|262144
nano-gpt|nothingiisreal/L3.1-70B-Celeste-V0.1-BF16|Llama 3.1 70B Celeste v0.1|32768|32768|16384
nano-gpt|nvidia/Llama-3.1-Nemotron-70B-Instruct-HF|Nvidia Nemotron 70b|16384|16384|8192
nano-gpt|nvidia/Llama-3.3-Nemotron-Super-49B-v1|Nvidia Nemotron Super 49B|128000|128000|16384
nano-gpt|nvidia/nemotron-3-nano-30b-a3b|Nvidia Nemotron 3 Nano 30B|262144|262144|235929
nano-gpt|nvidia/nemotron-3-super-120b-a12b|Nvidia Nemotron 3 Super 120B|262144|262144|16384
nano-gpt|nvidia/nemotron-3-super-120b-a12b:thinking|Nvidia Nemotron 3 Super 120B Thinking|262144|262144|16384
nano-gpt|nvidia/nemotron-3-ultra-550b-a55b|Nvidia Nemotron 3 Ultra 550B|512288|512288|65536
nano-gpt|nvidia/nemotron-3-ultra-550b-a55b:thinking|Nvidia Nemotron 3 Ultra 550B Thinking|1000000|1000000|65536
nano-gpt|nvidia/nemotron-3.5-content-safety|Nemotron 3.5 Content Safety|131072|131072|32768
nano-gpt|nvidia/nemotron-3.5-lightning|Nvidia Nemotron 3.5 Lightning|1000000|1000000|65536
nano-gpt|nvidia/nemotron-3.5-lightning:thinking|Nvidia Nemotron 3.5 Lightning Thinking|1000000|1000000|65536
nano-gpt|nvidia/nemotron-3.5-super-vl|Nvidia Nemotron 3.5 Super VL|262144|262144|16384
nano-gpt|openai/gpt-4.1|GPT 4.1|1047576|1047576|32768
nano-gpt|openai/gpt-4.1-mini|GPT 4.1 Mini|1047576|1047576|32768
nano-gpt|openai/gpt-4.1-nano|GPT 4.1 Nano|1047576|1047576|32768
nano-gpt|openai/gpt-4o|GPT-4o|128000|128000|16384
nano-gpt|openai/gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000|128000|16384
nano-gpt|openai/gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000|128000|16384
nano-gpt|openai/gpt-4o-mini|GPT-4o mini|128000|128000|16384
nano-gpt|openai/gpt-5|GPT 5|400000|400000|128000
nano-gpt|openai/gpt-5-mini|GPT 5 Mini|400000|400000|128000
nano-gpt|openai/gpt-5-nano|GPT 5 Nano|400000|400000|128000
nano-gpt|openai/gpt-5-pro|GPT 5 Pro|400000|400000|128000
nano-gpt|openai/gpt-5.1|GPT 5.1|400000|400000|128000
nano-gpt|openai/gpt-5.1-2025-11-13|GPT-5.1 (2025-11-13)|400000|400000|128000
nano-gpt|openai/gpt-5.1-codex|GPT 5.1 Codex|400000|400000|128000
nano-gpt|openai/gpt-5.1-codex-max|GPT 5.1 Codex Max|400000|400000|128000
nano-gpt|openai/gpt-5.1-codex-mini|GPT 5.1 Codex Mini|400000|400000|128000
nano-gpt|openai/gpt-5.2|GPT 5.2|400000|400000|128000
nano-gpt|openai/gpt-5.2-codex|GPT 5.2 Codex|400000|400000|128000
nano-gpt|openai/gpt-5.3-codex|GPT 5.3 Codex|400000|400000|128000
nano-gpt|openai/gpt-5.4|GPT 5.4|1050000|1050000|128000
nano-gpt|openai/gpt-5.4-mini|GPT 5.4 Mini|400000|400000|128000
nano-gpt|openai/gpt-5.4-nano|GPT 5.4 Nano|400000|400000|128000
nano-gpt|openai/gpt-5.5|GPT 5.5|1050000|1050000|128000
nano-gpt|openai/gpt-5.6-luna|GPT 5.6 Luna|1050000|1050000|128000
nano-gpt|openai/gpt-5.6-luna-pro|GPT 5.6 Luna Pro|1050000|1050000|128000
nano-gpt|openai/gpt-5.6-sol|GPT 5.6 Sol|1050000|1050000|128000
nano-gpt|openai/gpt-5.6-sol-pro|GPT 5.6 Sol Pro|1050000|1050000|128000
nano-gpt|openai/gpt-5.6-terra|GPT 5.6 Terra|1050000|1050000|128000
nano-gpt|openai/gpt-5.6-terra-pro|GPT 5.6 Terra Pro|1050000|1050000|128000
nano-gpt|openai/gpt-6-astra|GPT 6 Astra|1050000|1050000|128000
nano-gpt|openai/gpt-6-astra-pro|GPT 6 Astra Pro|1050000|1050000|128000
nano-gpt|openai/gpt-6-luna|GPT 6 Luna|1050000|1050000|128000
nano-gpt|openai/gpt-6-luna-pro|GPT 6 Luna Pro|1050000|1050000|128000
nano-gpt|openai/gpt-6-sol|GPT 6 Sol|1050000|1050000|128000
nano-gpt|openai/gpt-6-sol-pro|GPT 6 Sol Pro|1050000|1050000|128000
nano-gpt|openai/gpt-6.1-sol|GPT 6.1 Sol|1050000|1050000|128000
nano-gpt|openai/gpt-6.1-sol-pro|GPT 6.1 Sol Pro|1050000|1050000|128000
nano-gpt|openai/gpt-6.1-terra|GPT 6.1 Terra|1050000|1050000|128000
nano-gpt|openai/gpt-6.1-terra-pro|GPT 6.1 Terra Pro|1050000|1050000|128000
nano-gpt|openai/gpt-astra-latest|GPT Astra Latest|1050000|1050000|128000
nano-gpt|openai/gpt-chat-latest|GPT Chat Latest|1050000|1050000|128000
nano-gpt|openai/gpt-latest|GPT Latest|1050000|1050000|128000
nano-gpt|openai/gpt-luna-latest|GPT Luna Latest|1050000|1050000|128000
nano-gpt|openai/gpt-oss-120b|GPT OSS 120B|128000|128000|16384
nano-gpt|openai/gpt-oss-20b|GPT OSS 20B|131072|131072|16384
nano-gpt|openai/gpt-oss-safeguard-20b|GPT OSS Safeguard 20B|131072|131072|65536
nano-gpt|openai/gpt-sol-latest|GPT Sol Latest|1050000|1050000|128000
nano-gpt|openai/gpt-terra-latest|GPT Terra Latest|1050000|1050000|128000
nano-gpt|openai/o1|OpenAI o1|200000|200000|100000
nano-gpt|openai/o3|OpenAI o3|200000|200000|100000
nano-gpt|openai/o3-pro-2025-06-10|OpenAI o3-pro (2025-06-10)|200000|200000|100000
nano-gpt|orca/orcacyber-flash-1.0|OrcaCyber DeepSeek V4.1 Flash|1048064|1048064|393216
nano-gpt|orca/orcacyber-flash-1.0:thinking|OrcaCyber DeepSeek V4.1 Flash Thinking|1048064|1048064|393216
nano-gpt|orca/orcacyber-glm-5.3-flash|OrcaCyber GLM 5.3 Flash|1048064|1048064|131072
nano-gpt|orca/orcacyber-k3.1-pro|OrcaCyber K3.1 Pro Uncensored|1048064|1048064|943718
nano-gpt|orca/orcacyber-mimo-flash|OrcaCyber MiMo V2.6 Flash|1048064|1048064|131072
nano-gpt|orca/orcacyber-minimax-m3.1-flash|OrcaCyber MiniMax M3.1 Flash Uncensored|261632|261632|131072
nano-gpt|orca/orcacyber-qwen3.8-flash-next|OrcaCyber Qwen3.8 Flash Next Uncensored|261632|261632|131072
nano-gpt|orca/orcacyber-zero-1.5|OrcaCyber Zero 1.5|999488|999488|128000
nano-gpt|ornith-ai/ornith-1.5-122b|Ornith 1.5 122B|262144|262144|32768
nano-gpt|ornith-ai/ornith-1.5-35b-a3b|Ornith 1.5 35B|262144|262144|32768
nano-gpt|ornith-ai/ornith-1.5-35b-a3b:thinking|Ornith 1.5 35B Thinking|262144|262144|32768
nano-gpt|pamanseau/OpenReasoning-Nemotron-32B|OpenReasoning Nemotron 32B|32768|32768|32768
nano-gpt|particle-ai/particle-1|Particle-1|1048576|1048576|131072
nano-gpt|perceptron/perceptron-mk1|Perceptron Mk1|32768|32768|8192
nano-gpt|perceptron/perceptron-mk1.5|Perceptron Mk1.5|36864|36864|8192
nano-gpt|phi-4-mini-instruct|Phi 4 Mini|8192|8192|4096
nano-gpt|phi-4-multimodal-instruct|Phi 4 Multimodal|128000|128000|16384
nano-gpt|pokee-isaac|Pokee-Isaac 28B|250000|250000|60000
nano-gpt|pqhaz/DeepSeek-V4.1-Flash-1017-heretic|DeepSeek V4.1 Flash Heretic|512000|512000|128000
nano-gpt|pqhaz/DeepSeek-V4.1-Flash-1017-heretic:thinking|DeepSeek V4.1 Flash Heretic Thinking|512000|512000|128000
nano-gpt|prism-ml/ternary-bonsai-2-27b|Ternary Bonsai 2 27B|262144|262144|32768
nano-gpt|prism-ml/ternary-bonsai-2-9b|Ternary Bonsai2 9B|262144|262144|65536
nano-gpt|qwen/qwen-2.5-72b-instruct|Qwen2.5 72B|131072|131072|8192
nano-gpt|qwen/qwen-max|Qwen 2.5 Max|32000|32000|8192
nano-gpt|qwen/qwen-plus|Qwen Plus|995904|995904|32768
nano-gpt|qwen/qwen-turbo|Qwen Turbo|1000000|1000000|8192
nano-gpt|qwen/qwen2.5-coder-32b-instruct|Qwen 2.5 Coder 32b|32000|32000|8192
nano-gpt|qwen/qwen2.5-vl-72b-instruct|Qwen25 VL 72b|32000|32000|32000
nano-gpt|qwen/qwen3-14b|Qwen 3 14b|41000|41000|32768
nano-gpt|qwen/qwen3-235b-a22b-instruct-2507|Qwen 3 235b A22B 2507|262144|262144|16384
nano-gpt|qwen/qwen3-235b-a22b-thinking-2507|Qwen 3 235b A22B 2507 Thinking|131072|131072|81920
nano-gpt|qwen/qwen3-30b-a3b|Qwen3 30B A3B|41000|41000|32768
nano-gpt|qwen/qwen3-30b-a3b-instruct-2507|Qwen3 30B A3B Instruct 2507|256000|256000|32768
nano-gpt|qwen/qwen3-32b|Qwen 3 32b|41000|41000|32768
nano-gpt|qwen/qwen3-8b|Qwen 3 8B|41000|41000|32768
nano-gpt|qwen/qwen3-coder|Qwen 3 Coder 480B|262000|262000|65536
nano-gpt|qwen/qwen3-coder-30b-a3b-instruct|Qwen3 Coder 30B A3B Instruct|128000|128000|65536
nano-gpt|qwen/qwen3-coder-flash|Qwen3 Coder Flash|128000|128000|65536
nano-gpt|qwen/qwen3-coder-next|Qwen3 Coder Next|262144|262144|65536
nano-gpt|qwen/qwen3-next-80b-a3b-instruct|Qwen3 Next 80B A3B (Instruct)|262144|262144|32768
nano-gpt|qwen/qwen3-next-80b-a3b-thinking|Qwen3 Next 80B A3B (Thinking)|256000|256000|32768
nano-gpt|qwen/qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|131072|131072|32768
nano-gpt|qwen/qwen3-vl-235b-a22b-thinking|Qwen3 VL 235B A22B Thinking|131072||32768
nano-gpt|qwen/qwen3.5-122b-a10b|Qwen3.5 122B A10B|131072|131072|32768
nano-gpt|qwen/qwen3.5-122b-a10b:thinking|Qwen3.5 122B A10B Thinking|131072|131072|32768
nano-gpt|qwen/qwen3.5-27b|Qwen3.5 27B|260096|260096|65536
nano-gpt|qwen/qwen3.5-27b:thinking|Qwen3.5 27B Thinking|260096|260096|65536
nano-gpt|qwen/qwen3.5-35b-a3b|Qwen3.5 35B A3B|260096|260096|65536
nano-gpt|qwen/qwen3.5-35b-a3b:thinking|Qwen3.5 35B A3B Thinking|260096|260096|65536
nano-gpt|qwen/qwen3.5-397b-a17b|Qwen3.5 397B A17B|262144|262144|65536
nano-gpt|qwen/qwen3.5-397b-a17b:thinking|Qwen3.5 397B A17B Thinking|262144|262144|65536
nano-gpt|qwen/qwen3.5-9b|Qwen3.5 9B|262144|262144|65536
nano-gpt|qwen/qwen3.5-flash|Qwen3.5 Flash|991808|991808|65536
nano-gpt|qwen/qwen3.5-flash:thinking|Qwen3.5 Flash Thinking|991808|991808|65536
nano-gpt|qwen/qwen3.5-omni-flash|Qwen3.5 Omni Flash|49152|49152|16384
nano-gpt|qwen/qwen3.5-omni-plus|Qwen3.5 Omni Plus|983616|983616|65536
nano-gpt|qwen/qwen3.5-plus|Qwen3.5 Plus|983616|983616|65536
nano-gpt|qwen/qwen3.5-plus:thinking|Qwen3.5 Plus Thinking|983616|983616|65536
nano-gpt|qwen/qwen3.6-27b|Qwen3.6 27B|262144|262144|65536
nano-gpt|qwen/qwen3.6-27b:thinking|Qwen3.6 27B Thinking|262144|262144|65536
nano-gpt|qwen/qwen3.6-35b-a3b|Qwen3.6 35B A3B|1048576|1048576|65536
nano-gpt|qwen/qwen3.6-35b-a3b:thinking|Qwen3.6 35B A3B Thinking|1048576|1048576|65536
nano-gpt|qwen/qwen3.6-flash|Qwen3.6 Flash|991808|991808|65536
nano-gpt|qwen/qwen3.6-max-preview|Qwen3.6 Max Preview|245760|245760|65536
nano-gpt|qwen/qwen3.6-plus|Qwen 3.6 Plus|991808|991808|65536
nano-gpt|qwen/qwen3.7-flash|Qwen3.7 Flash|991808|991808|65536
nano-gpt|qwen/qwen3.7-flash:thinking|Qwen3.7 Flash Thinking|983616|983616|65536
nano-gpt|qwen/qwen3.7-max|Qwen3.7 Max|1000000|1000000|65536
nano-gpt|qwen/qwen3.7-max:thinking|Qwen3.7 Max Thinking|1000000|1000000|65536
nano-gpt|qwen/qwen3.7-plus|Qwen3.7 Plus|991808|991808|65536
nano-gpt|qwen/qwen3.7-plus:thinking|Qwen3.7 Plus Thinking|983616|983616|65536
nano-gpt|qwen/qwen3.8-27b|Qwen3.8 27B|1048576|1048576|65536
nano-gpt|qwen/qwen3.8-27b-antislop|Qwen 3.8 27B Antislop|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-cybersecurity|Qwen 3.8 27B Cybersecurity|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-darkidol|Qwen 3.8 27B DarkIdol|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-fable|Qwen 3.8 27B Fable|1048576|1048576|32768
nano-gpt|qwen/qwen3.8-27b-fimi|Qwen 3.8 27B Fimi|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-hemmingway|Qwen 3.8 27B Hemingway|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-kimiko|Qwen 3.8 27B Kimiko|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-kiwen|Qwen 3.8 27B Kiwen|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-novelist|Qwen 3.8 27B Novelist|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-queen|Qwen 3.8 27B Queen|1048576|1048576|32768
nano-gpt|qwen/qwen3.8-27b-swift|Qwen 3.8 27B Swift|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-synthia|Qwen 3.8 27B Synthia|262144|262144|32768
nano-gpt|qwen/qwen3.8-27b-uncensored|Qwen 3.8 27B Uncensored|1048576|1048576|65536
nano-gpt|qwen/qwen3.8-27b-uncensored:thinking|Qwen 3.8 27B Uncensored Thinking|1048576|1048576|65536
nano-gpt|qwen/qwen3.8-27b:thinking|Qwen3.8 27B Thinking|1048576|1048576|65536
nano-gpt|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000|1000000|131072
nano-gpt|qwen/qwen3.8-max|Qwen3.8 Max|991000|991000|65536
nano-gpt|qwen/qwen3.8-max-0902|Qwen3.8 Max 0902|991808|991808|131072
nano-gpt|qwen/qwen3.8-max-prime|Qwen3.8 Max Prime|1000000|1000000|131072
nano-gpt|qwen/qwen3.8-max:thinking|Qwen3.8 Max Thinking|991000|991000|131072
nano-gpt|qwen/qwen3.8-omni-flash|Qwen3.8 Omni Flash|991808|991808|131072
nano-gpt|qwen/qwen4-max|Qwen 4 Max|1000000|1000000|131072
nano-gpt|qwen/qwen4-max:thinking|Qwen 4 Max Thinking|1000000|1000000|262144
nano-gpt|qwen3-vl-235b-a22b-instruct-original|Qwen3 VL 235B A22B Instruct Original|32768|32768|32768
nano-gpt|reflection/beam-1.0|Beam 1.0 501B A23B|1048576|1048576|131072
nano-gpt|reka/reka-edge-2603|Reka Edge 2603|16384|16384|16384
nano-gpt|reka/reka-flash-3|Reka Flash 3|65536|65536|65536
nano-gpt|ricursiveai/ripple-65b-preview|Ripple 65B Preview|16384|16384|16384
nano-gpt|sakana/fugu-max|Fugu Max|1000000|1000000|128000
nano-gpt|sakana/fugu-ultra|Fugu Ultra|1000000|1000000|16384
nano-gpt|sakana/fugu-ultra-v1.1|Fugu Ultra v1.1|1000000|1000000|16384
nano-gpt|sarvam-105b|Sarvam 105B|131072|131072|4096
nano-gpt|shisa-ai/shisa-v2-llama3.3-70b|Shisa V2 Llama 3.3 70B|128000|128000|16384
nano-gpt|shisa-ai/shisa-v2.1-llama3.3-70b|Shisa V2.1 Llama 3.3 70B|32768|32768|4096
nano-gpt|sicariussicariistuff/assistant-pepe-32b|Assistant Pepe 32B|40960|40960|8192
nano-gpt|soob3123/GrayLine-Qwen3-8B|Grayline Qwen3 8B|32768|32768|32768
nano-gpt|soob3123/Veiled-Calla-12B|Veiled Calla 12B|32768|32768|8192
nano-gpt|speakleash/bielik-11b-v3.0-instruct|Bielik 11B v3.0|32768|32768|32768
nano-gpt|stepfun-ai/step-3.5-flash|Step 3.5 Flash|262144|262144|65536
nano-gpt|stepfun/step-3.7-flash:thinking|Step 3.7 Flash Thinking|262144|262144|256000
nano-gpt|stepfun/step-5-preview|Step 5 Preview|1048576|1048576|65536
nano-gpt|synth-2.5-flash|Synth 2.5 Flash Preview|30000|30000|30000
nano-gpt|synth-2.5-pro|Synth 2.5 Pro Preview|30000|30000|30000
nano-gpt|tencent/hy3|Tencent Hy3|262144|262144|128000
nano-gpt|tencent/hy4|Tencent Hy4|1048576|1048576|65536
nano-gpt|tencent/hy4-preview|Tencent Hy4 Preview|1048576|1048576|64000
nano-gpt|thinkingmachines/Inkling-Small|Inkling Small|524288|524288|32768
nano-gpt|thinkingmachines/Inkling-Small:thinking|Inkling Small Thinking|524288|524288|32768
nano-gpt|thinkingmachines/inkling|Inkling|1040000|1040000|32768
nano-gpt|thinkingmachines/inkling:thinking|Inkling Thinking|1040000|1040000|32768
nano-gpt|unbiased/pareto-26.10|Pareto 26.10|1048576|1048576|131072
nano-gpt|unbiased/pareto-26.9|Pareto 26.9|262144|262144|131072
nano-gpt|undi95/remm-slerp-l2-13b|ReMM SLERP 13B|6144|6144|4096
nano-gpt|universal-summarizer|Universal Summarizer|32768|32768|32768
nano-gpt|unsloth/gemma-3-12b-it|Gemma 3 12B IT|131072|131072|16384
nano-gpt|unsloth/gemma-3-27b-it|Gemma 3 27B IT|128000|128000|96000
nano-gpt|unsloth/gemma-3-4b-it|Gemma 3 4B IT|128000|128000|8192
nano-gpt|upstage/solar-mini4|Solar Mini 4|524288|524288|131072
nano-gpt|upstage/solar-mini4:thinking|Solar Mini 4 Thinking|524288|524288|131072
nano-gpt|upstage/solar-pro-3|Solar Pro 3|131072|131072|117964
nano-gpt|upstage/solar-pro4|Solar Pro 4|524288|524288|131072
nano-gpt|upstage/solar-pro4:thinking|Solar Pro 4 Thinking|524288|524288|131072
nano-gpt|venice-uncensored|Venice Uncensored|128000|128000|8192
nano-gpt|x-ai/grok-4.20|Grok 4.20|2000000|2000000|131072
nano-gpt|x-ai/grok-4.20-multi-agent|Grok 4.20 Multi-Agent|2000000|2000000|131072
nano-gpt|x-ai/grok-4.3|Grok 4.3|1000000|1000000|900000
nano-gpt|x-ai/grok-4.5|Grok 4.5|500000|500000|450000
nano-gpt|x-ai/grok-4.6|Grok 4.6|500000|500000|450000
nano-gpt|x-ai/grok-4.7|Grok 4.7|500000|500000|500000
nano-gpt|x-ai/grok-build-0.1|Grok Build 0.1|256000|256000|230400
nano-gpt|x-ai/grok-latest|Grok Latest|500000|500000|450000
nano-gpt|xiaomi/mimo-v2.5|MiMo V2.5|1048576|1048576|131072
nano-gpt|xiaomi/mimo-v2.5-pro|MiMo V2.5 Pro|1048576|1048576|131072
nano-gpt|xiaomi/mimo-v2.5-pro:thinking|MiMo V2.5 Pro Thinking|1048576|1048576|131072
nano-gpt|xiaomi/mimo-v2.5:thinking|MiMo V2.5 Thinking|1048576|1048576|131072
nano-gpt|xiaomi/mimo-v2.6-flash|MiMo V2.6 Flash|1048576|1048576|131072
nano-gpt|xiaomi/mimo-v2.6-flash-abliterated|MiMo V2.6 Flash Abliterated|1048576|1048576|65536
nano-gpt|xiaomi/mimo-v2.6-flash-uncensored|MiMo V2.6 Flash Uncensored|1048576|1048576|65536
nano-gpt|xiaomi/mimo-v2.6-flash-uncensored:thinking|MiMo V2.6 Flash Uncensored Thinking|1048576|1048576|65536
nano-gpt|xiaomi/mimo-v2.6-pro|MiMo V2.6 Pro|1048576|1048576|131072
nano-gpt|xiaomi/mimo-v2.6-pro-ultraspeed|MiMo V2.6 Pro UltraSpeed|1048576|1048576|131072
nano-gpt|xingchen-agi/xing4.0-29b-a4b|Xing 4.0 29B A4B|262144|262144|262144
nano-gpt|xtools-at/deepseek-v4-pro-qwen3.5-9b-uncensored-heretic|DeepSeek V4 Pro Qwen3.5 9B Uncensored Heretic|32768|32768|8192
nano-gpt|z-ai/GLM-4.5-Air|GLM 4.5 Air|128000|128000|98304
nano-gpt|z-ai/GLM-4.5-Air:thinking|GLM 4.5 Air (Thinking)|128000|128000|98304
nano-gpt|z-ai/GLM-4.5:thinking|GLM 4.5 (Thinking)|128000|128000|65536
nano-gpt|z-ai/GLM-4.6-turbo|GLM 4.6 Turbo|204800|204800|131072
nano-gpt|z-ai/GLM-4.6-turbo:thinking|GLM 4.6 Turbo (Thinking)|204800|204800|131072
nano-gpt|z-ai/glm-4.5|GLM 4.5|128000|128000|65536
nano-gpt|z-ai/glm-4.5v|GLM 4.5V|65536|65536|16384
nano-gpt|z-ai/glm-4.5v:thinking|GLM 4.5V Thinking|65536|65536|16384
nano-gpt|z-ai/glm-4.6|GLM 4.6|200000|200000|65535
nano-gpt|z-ai/glm-4.6-original|GLM 4.6 Original|256000|256000|65535
nano-gpt|z-ai/glm-4.6:thinking|GLM 4.6 Thinking|200000|200000|65535
nano-gpt|z-ai/glm-4.6v|GLM 4.6V|128000|128000|24000
nano-gpt|z-ai/glm-4.6v-original|GLM 4.6V Original|128000|128000|24000
nano-gpt|z-ai/glm-4.7|GLM 4.7|200000|200000|65535
nano-gpt|z-ai/glm-4.7-flash|GLM 4.7 Flash|200000|200000|128000
nano-gpt|z-ai/glm-4.7-flash:thinking|GLM 4.7 Flash Thinking|200000|200000|128000
nano-gpt|z-ai/glm-4.7-original|GLM 4.7 Original|200000|200000|65535
nano-gpt|z-ai/glm-4.7-original:thinking|GLM 4.7 Original Thinking|200000|200000|65535
nano-gpt|z-ai/glm-4.7:thinking|GLM 4.7 Thinking|200000|200000|65535
nano-gpt|z-ai/glm-5|GLM 5|200000|200000|128000
nano-gpt|z-ai/glm-5-original|GLM 5 Original|200000|200000|128000
nano-gpt|z-ai/glm-5-original:thinking|GLM 5 Original Thinking|200000|200000|128000
nano-gpt|z-ai/glm-5-turbo|GLM 5 Turbo|202800|202800|131072
nano-gpt|z-ai/glm-5.1|GLM 5.1|200000|200000|131072
nano-gpt|z-ai/glm-5.1:thinking|GLM 5.1 Thinking|200000|200000|131072
nano-gpt|z-ai/glm-5.2|GLM 5.2|1048576|1048576|131072
nano-gpt|z-ai/glm-5.2:thinking|GLM 5.2 Thinking|1048576|1048576|131072
nano-gpt|z-ai/glm-5.3|GLM 5.3|1048576|1048576|131072
nano-gpt|z-ai/glm-5.3-flash|GLM 5.3 Flash|1048576|1048576|131072
nano-gpt|z-ai/glm-5.3-flash-apex|Apex Flash 1|1048576|1048576|32768
nano-gpt|z-ai/glm-5.3-flash-apex-abliterated|Apex Flash 1 Abliterated|1048576|1048576|32768
nano-gpt|z-ai/glm-5.3-flash-cybersecurity|GLM 5.3 Flash Cybersecurity|1048576|1048576|32768
nano-gpt|z-ai/glm-5.3-flash-uncensored|GLM 5.3 Flash Uncensored|1048576|1048576|32768
nano-gpt|z-ai/glm-5.3-flashx-legal|GLM 5.3 FlashX Legal|1048576|1048576|131072
nano-gpt|z-ai/glm-5.3-uncensored|GLM 5.3 Uncensored|1048576|1048576|131072
nano-gpt|z-ai/glm-5.3:thinking|GLM 5.3 Thinking|1048576|1048576|131072
nano-gpt|z-ai/glm-5:thinking|GLM 5 Thinking|200000|200000|128000
nano-gpt|z-ai/glm-5v-turbo|GLM 5V Turbo|202800|202800|131072
nano-gpt|z-ai/glm-5v-turbo:thinking|GLM 5V Turbo Thinking|202800|202800|131072
nano-gpt|z-ai/glm-latest|GLM Latest|1048576|1048576|131072
nearai|Qwen/Qwen3-Embedding-0.6B|Qwen3 Embedding 0.6B|32768||1024
nearai|Qwen/Qwen3-Reranker-0.6B|Qwen3 Reranker 0.6B|40960||1024
nearai|Qwen/Qwen3-VL-30B-A3B-Instruct|Qwen3-VL 30B-A3B Instruct|16384||8192
nearai|Qwen/Qwen3.6-35B-A3B-FP8|Qwen 3.6 35B A3B FP8|262144||8192
nearai|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
nearai|Qwen/Qwen3.8-27B-abliterated|Qwen3.8 27B Abliterated|262144||32768
nearai|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
nearai|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
nearai|anthropic/claude-fable-5-2|Claude Fable 5.2|1000000||128000
nearai|anthropic/claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
nearai|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
nearai|anthropic/claude-opus-4-6|Claude Opus 4.6|200000||128000
nearai|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
nearai|anthropic/claude-opus-4-8|Claude Opus 4.8|1000000||128000
nearai|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
nearai|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
nearai|anthropic/claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
nearai|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
nearai|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
nearai|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
nearai|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
nearai|deepseek-ai/DeepSeek-V4.1-Flash-1017-abliterated|DeepSeek V4.1 Flash 1017 Abliterated|1048576||384000
nearai|deepseek/deepseek-v3.2|DeepSeek V3.2|128000||64000
nearai|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
nearai|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
nearai|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
nearai|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
nearai|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
nearai|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
nearai|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
nearai|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
nearai|moonshotai/kimi-k3|Kimi K3|1048576||1048576
nearai|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
nearai|openai/gpt-4.1|GPT-4.1|1047576||32768
nearai|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
nearai|openai/gpt-5|GPT-5|400000|272000|128000
nearai|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
nearai|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
nearai|openai/gpt-5.1|GPT-5.1|400000|272000|128000
nearai|openai/gpt-5.2|GPT-5.2|400000|272000|128000
nearai|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
nearai|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
nearai|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
nearai|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
nearai|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
nearai|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
nearai|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
nearai|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
nearai|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
nearai|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
nearai|openai/o3|o3|200000||100000
nearai|openai/o3-mini|o3-mini|200000||100000
nearai|openai/o4-mini|o4-mini|200000||100000
nearai|openai/whisper-large-v3|Whisper Large v3|448||448
nearai|qwen/qwen3.7-max|Qwen3.7 Max|1000000||131072
nearai|x-ai/grok-4.6|Grok 4.6|500000||500000
nearai|x-ai/grok-4.7|Grok 4.7|500000||500000
nearai|z-ai/glm-5.3|GLM-5.3|1000000||131072
nearai|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
nebius|MiniMaxAI/MiniMax-M3|MiniMax-M3|1048576||1048576
nebius|MiniMaxAI/MiniMax-M3.1-Flash|MiniMax-M3.1-Flash|1048576||1048576
nebius|NousResearch/Hermes-4-405B|Hermes-4-405B|131072|120000|8192
nebius|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B A22B Instruct 2507|262144||8192
nebius|Qwen/Qwen3-30B-A3B-Instruct-2507|Qwen3-30B-A3B-Instruct-2507|262144|262144|8192
nebius|Qwen/Qwen3-Embedding-8B|Qwen3-Embedding-8B|40960|40960|
nebius|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||262144
nebius|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|979000||979000
nebius|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
nebius|google/gemma-3-27b-it|Gemma-3-27b-it|110000|100000|8192
nebius|meta-models/muse-spark-open|Muse Spark Open|1048576||1048576
nebius|moonshotai/Kimi-K3|Kimi K3|1024000||8000
nebius|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
nebius|nvidia/Nemotron-3-Ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|1048576||1048576
nebius|nvidia/Nemotron-3.5-Super-VL|Nemotron 3.5 Super VL 120B A12B|1048576||1048576
nebius|nvidia/Nemotron-3_5-Lightning|Nemotron 3.5 Lightning 30B A3B|1048576||1048576
nebius|nvidia/nemotron-3-super-120b-a12b|Nemotron-3-Super-120B-A12B|262144|262144|32768
nebius|openai/gpt-oss-120b|gpt-oss-120b|131072|124000|8192
nebius|reflection/beam|Beam 1.0 501B A23B|1048576||131072
nebius|thinkingmachines/Inkling-2-Small|Inkling 2 Small|1048576||1048576
nebius|zai-org/GLM-5.2|GLM-5.2|1048576||1048576
nebius|zai-org/GLM-5.3|GLM-5.3|1024000||1024000
nebius|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1024000||1024000
neon|claude-fable-5|Claude Fable 5|1000000||128000
neon|claude-fable-5-1|Claude Fable 5.1|1000000||128000
neon|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
neon|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
neon|claude-opus-4-1|Claude Opus 4.1 (latest)|200000||32000
neon|claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
neon|claude-opus-4-6|Claude Opus 4.6|1000000||128000
neon|claude-opus-4-7|Claude Opus 4.7|1000000||128000
neon|claude-opus-4-8|Claude Opus 4.8|1000000||128000
neon|claude-opus-5|Claude Opus 5|1000000||128000
neon|claude-opus-5-5|Claude Opus 5.5|1000000||128000
neon|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
neon|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
neon|claude-sonnet-5|Claude Sonnet 5|1000000||128000
neon|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
neon|deepseek-v4-1-flash|DeepSeek V4.1 Flash|1000000||384000
neon|gemini-3-1-flash-lite|Gemini 3.1 Flash Lite Preview|1048576||65536
neon|gemini-3-1-pro|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
neon|gemini-3-5-flash|Gemini 3.5 Flash|1048576||65536
neon|gemini-3-5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
neon|gemini-3-6-flash|Gemini 3.6 Flash|1048576||65536
neon|gemini-3-7-flash|Gemini 3.7 Flash|1048576||65536
neon|gemini-3-8-flash|Gemini 3.8 Flash|1048576||65536
neon|gemini-3-flash|Gemini 3 Flash Preview|1048576||65536
neon|gemini-4-argon|Gemini 4 Argon|1048576||65536
neon|gemma-3-12b|Gemma 3 12B|131072||8192
neon|glm-5-2|GLM-5.2|1000000||65536
neon|glm-5-3|GLM-5.3|1048576||131072
neon|glm-5-3-flash|GLM-5.3 Flash|1048576||131072
neon|gpt-5|GPT-5|400000|272000|128000
neon|gpt-5-1|GPT-5.1|400000|272000|128000
neon|gpt-5-2|GPT-5.2|400000|272000|128000
neon|gpt-5-3-codex|GPT-5.3 Codex|400000|272000|128000
neon|gpt-5-4|GPT-5.4|1050000|922000|128000
neon|gpt-5-4-mini|GPT-5.4 mini|400000|272000|128000
neon|gpt-5-4-nano|GPT-5.4 nano|400000|272000|128000
neon|gpt-5-5|GPT-5.5|1050000|922000|128000
neon|gpt-5-5-pro|GPT-5.5 Pro|1050000|922000|128000
neon|gpt-5-6-luna|GPT-5.6 Luna|1050000|922000|128000
neon|gpt-5-6-sol|GPT-5.6 Sol|1050000|922000|128000
neon|gpt-5-6-terra|GPT-5.6 Terra|1050000|922000|128000
neon|gpt-5-mini|GPT-5 Mini|400000|272000|128000
neon|gpt-5-nano|GPT-5 Nano|400000|272000|128000
neon|gpt-6-1-sol|GPT-6.1 Sol|1050000|922000|128000
neon|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
neon|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
neon|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
neon|gpt-oss-120b|GPT OSS 120B|131072||25000
neon|gpt-oss-20b|GPT OSS 20B|131072||25000
neon|grok-4-6|Grok 4.6|500000||500000
neon|grok-4-7|Grok 4.7|500000||500000
neon|kimi-k3|Kimi K3|1048576||65536
neon|llama-4-maverick|Llama 4 Maverick 17B Instruct|1000000||8192
neon|meta-llama-3-1-8b-instruct|Llama 3.1 8B Instruct|131072||8192
neon|meta-llama-3-3-70b-instruct|Llama-3.3-70B-Instruct|128000||8192
neon|qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct|131072||10000
neon|qwen35-122b-a10b|Qwen3.5 122B-A10B|262144||25000
neosmith|neosmith.intelligent-basic|NeoSmith Basic|1000000||128000
neosmith|neosmith.intelligent-maestro|NeoSmith Maestro|1000000||128000
neosmith|neosmith.intelligent-pro|NeoSmith Pro|1000000||128000
neosmith|neosmith.neolite|NeoSmith NeoLite|512000||64000
neuralwatt|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048560||393216
neuralwatt|deepseek-v4.1-flash-flex|DeepSeek V4.1 Flash Flex|1048560||393216
neuralwatt|deepseek-v4.1-flash-speed|DeepSeek V4.1 Flash (Speed)|1048560||393216
neuralwatt|gemma-4-31b|Gemma 4 31B|262128||16384
neuralwatt|glm-5.3|GLM 5.3|1048560||1048560
neuralwatt|glm-5.3-flash|GLM-5.3 Flash|1048560||1048560
neuralwatt|glm-5.3-flash-flex|GLM-5.3 Flash Flex|1048560||1048560
neuralwatt|glm-5.3-flex|GLM 5.3 Flex|1048560||1048560
neuralwatt|kimi-k3.1-pro|Kimi K3.1 Pro|1048560||1048560
neuralwatt|kimi-k3.1-pro-flex|Kimi K3.1 Pro (flex)|1048560||1048560
neuralwatt|mimo-v2.6-pro|MiMo-V2.6-Pro|1048560||393216
neuralwatt|mimo-v2.6-pro-flex|MiMo-V2.6-Pro Flex|1048560||393216
neuralwatt|nw-flash|Neuralwatt Flash|1048560||393216
neuralwatt|nw-flash-flex|Neuralwatt Flash (flex)|1048560||393216
neuralwatt|nw-large|Neuralwatt Large|1048560||1048560
neuralwatt|nw-large-flex|Neuralwatt Large (flex)|1048560||1048560
neuralwatt|nw-small|Neuralwatt Small|262128||131072
neuralwatt|nw-small-flex|Neuralwatt Small (flex)|262128||131072
neuralwatt|qwen-3.8-27b|Qwen3.8 27B|262128||131072
neuralwatt|qwen-3.8-27b-flex|Qwen3.8 27B Flex|262128||131072
neuralwatt|qwen3.6-35b|Qwen3.6 35B|262128||131056
neuralwatt|qwen3.6-35b-fast|Qwen3.6 35B Fast|262128||131056
neuralwatt|qwen3.6-35b-flex|Qwen3.6 35B Flex|262128||131056
nodecode|nodecode-cyber-v1|Cyber v1|1048576||131072
nokeep|deepseek-v4.1-flash-1017-uncensored|DeepSeek V4.1 Flash 1017 Uncensored|1000000||131072
nokeep|deepseek-v4.1-flash-uncensored|DeepSeek V4.1 Flash Uncensored|1000000||131072
nokeep|glm-5.3-flash-uncensored|GLM 5.3 Flash Uncensored|128000||32768
nova|nova-2-lite-v1|Nova 2 Lite|1000000||64000
nova|nova-2-pro-v1|Nova 2 Pro|1000000||64000
novita-ai|apodex/apodex-1.1-mini|Apodex 1.1 Mini|262144||262144
novita-ai|baai/bge-m3|BGE M3|8192||
novita-ai|baai/bge-reranker-v2-m3|BGE Reranker V2 M3|8000||
novita-ai|baichuan/baichuan-m2-32b|Baichuan M2 32B|131072||131072
novita-ai|baidu/cobuddy|CoBuddy|131072||65536
novita-ai|baidu/ernie-4.5-21B-a3b|ERNIE 4.5 21B A3B|120000||8000
novita-ai|deepseek/deepseek-ocr-2|DeepSeek OCR 2|8192||8192
novita-ai|deepseek/deepseek-r1-0528|DeepSeek R1 0528|163840||32768
novita-ai|deepseek/deepseek-r1-0528-qwen3-8b|DeepSeek R1 0528 Qwen3 8B|128000||32000
novita-ai|deepseek/deepseek-r1-turbo|DeepSeek R1 (Turbo)|64000||16000
novita-ai|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||393216
novita-ai|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1048576||393216
novita-ai|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||393216
novita-ai|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
novita-ai|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393216
novita-ai|deepseek/deepseek_v3|DeepSeek-V3|64000||16000
novita-ai|google/gemma-3-12b-it|Gemma 3 12B IT|131072||8192
novita-ai|google/gemma-3-27b-it|Gemma 3 27B IT|98304||16384
novita-ai|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||131072
novita-ai|google/gemma-4-31b-it|Gemma 4 31B IT|262144||131072
novita-ai|gryphe/mythomax-l2-13b|MythoMax L2 13B|4096||3200
novita-ai|inclusionai/ling-3.0-flash|Ling 3.0 Flash|262144||32768
novita-ai|inclusionai/ling-3.0-flash-fin|Ling 3.0 Flash Fin|262144||32768
novita-ai|inclusionai/ling-3.0-flash-sante|Ling 3.0 Flash Sante|262144||32768
novita-ai|inclusionai/ling-3.0-flash-vl|Ling 3.0 Flash VL|262144||32768
novita-ai|inclusionai/ling-3.1-flash|Ling 3.1 Flash|1000000||262144
novita-ai|meta-llama/llama-3.1-8b-instruct|Llama-3.1-8B-Instruct|16384||16384
novita-ai|meta-llama/llama-3.2-1b-instruct|Llama 3.2 1B Instruct|131000||32000
novita-ai|meta-llama/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|12288||12288
novita-ai|meta-llama/llama-4-maverick-17b-128e-instruct-fp8|Llama 4 Maverick 17B Instruct|1048576||8192
novita-ai|meta-llama/llama-4-scout-17b-16e-instruct|Llama 4 Scout 17B Instruct|131072||131072
novita-ai|microsoft/wizardlm-2-8x22b|WizardLM 2 8x22B|65535||8000
novita-ai|mindai/macaron-v1-tall|Macaron V1 Tall|262144||32768
novita-ai|mindai/macaron-v1-venti|Macaron V1 Venti|1048576||131072
novita-ai|minimax/minimax-m2.5|MiniMax-M2.5|204800||131100
novita-ai|minimax/minimax-m2.7|MiniMax-M2.7|204800||131072
novita-ai|minimax/minimax-m2.7-highspeed|MiniMax-M2.7-highspeed|204800||131072
novita-ai|minimax/minimax-m3|MiniMax-M3|1000000||131072
novita-ai|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||524288
novita-ai|minimaxai/minimax-m1-80k|MiniMax M1 80K|1000000||40000
novita-ai|moonshotai/kimi-k2-0905|Kimi K2 Instruct 0905|262144||98304
novita-ai|moonshotai/kimi-k2-instruct|Kimi K2 Instruct|131072||98304
novita-ai|moonshotai/kimi-k2-thinking|Kimi K2 Thinking|262144||98304
novita-ai|moonshotai/kimi-k2.5|Kimi K2.5|262144||262144
novita-ai|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
novita-ai|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
novita-ai|moonshotai/kimi-k3|Kimi K3|1048576||1048576
novita-ai|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
novita-ai|moonshotai/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
novita-ai|nousresearch/hermes-2-pro-llama-3-8b|Hermes 2 Pro Llama 3 8B|8192||8192
novita-ai|nvidia/nemotron-3-nano-30b-a3b|Nemotron 3 Nano 30B A3B|262144||32768
novita-ai|openai/gpt-oss-120b|GPT OSS 120B|131072||32768
novita-ai|paddlepaddle/paddleocr-vl|PaddleOCR VL|16384||16384
novita-ai|qwen/qwen-mt-plus|Qwen MT Plus|16384||8192
novita-ai|qwen/qwen3-embedding-8b|Qwen3 Embedding 8B|32768||
novita-ai|qwen/qwen3-omni-30b-a3b-thinking|Qwen3 Omni 30B A3B Thinking|65536||16384
novita-ai|qwen/qwen3-reranker-8b|Qwen3 Reranker 8B|32768||
novita-ai|qwen/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct|131072||32768
novita-ai|qwen/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
novita-ai|qwen/qwen3.5-27b|Qwen3.5 27B|262144||65536
novita-ai|qwen/qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
novita-ai|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
novita-ai|qwen/qwen3.6-27b|Qwen3.6 27B|262144||65536
novita-ai|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
novita-ai|qwen/qwen3.7-max|Qwen3.7 Max|1000000||65536
novita-ai|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1000000||131072
novita-ai|qwen/qwen3.8-27b|Qwen3.8 27B|1000000||131072
novita-ai|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
novita-ai|qwen/qwen3.8-max|Qwen3.8 Max|1000000||131072
novita-ai|qwen/qwen4-max|Qwen4 Max|1000000||131000
novita-ai|stepfun/step-3.7-flash|Step 3.7 Flash|262144|256000|256000
novita-ai|stepfun/step-5-preview|Step 5 Preview|1000000|1000000|64000
novita-ai|tencent/hy3|Hy3|262144|192000|262144
novita-ai|tencent/hy4|Hy4|1000000|983010|64000
novita-ai|tencent/hy4-flash|Hy4 flash|1000000|983040|64000
novita-ai|tencent/hy4-preview|Hy4 preview|1000000||64000
novita-ai|xiaomimimo/mimo-v2.5|MiMo-V2.5|1048576||131072
novita-ai|xiaomimimo/mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
novita-ai|xiaomimimo/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
novita-ai|xiaomimimo/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
novita-ai|zai-org/autoglm-phone-9b-multilingual|AutoGLM Phone 9B Multilingual|65536||65536
novita-ai|zai-org/glm-4.5-air|GLM-4.5-Air|131072||98304
novita-ai|zai-org/glm-4.5v|GLM-4.5V|65536||16384
novita-ai|zai-org/glm-4.6|GLM-4.6|204800||131072
novita-ai|zai-org/glm-4.6v|GLM-4.6V|131072||32768
novita-ai|zai-org/glm-4.7|GLM-4.7|204800||131072
novita-ai|zai-org/glm-4.7-flash|GLM-4.7-Flash|200000||128000
novita-ai|zai-org/glm-5|GLM-5|202800||131072
novita-ai|zai-org/glm-5.1|GLM-5.1|204800||131072
novita-ai|zai-org/glm-5.2|GLM-5.2|1048576||131072
novita-ai|zai-org/glm-5.3|GLM-5.3|1048576||131072
novita-ai|zai-org/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
novita-ai|zai-org/glm-5.3-flashX|GLM 5.3 FlashX|1048576||131072
nvidia|deepseek-ai/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
nvidia|google/diffusiongemma-26b-a4b-it|DiffusionGemma 26B A4B IT|250000||32768
nvidia|google/gemma-3-12b-it|Gemma 3 12B IT|131072||16384
nvidia|google/gemma-3-4b-it|Gemma 3 4B IT|131072||16384
nvidia|google/gemma-4-31b-it|Gemma-4-31B-IT|256000||16384
nvidia|google/google-paligemma|paligemma|128000||8192
nvidia|meta/llama-3.2-11b-vision-instruct|Llama 3.2 11b Vision Instruct|128000||4096
nvidia|meta/llama-3.2-90b-vision-instruct|Llama-3.2-90B-Vision-Instruct|128000||8192
nvidia|meta/llama-guard-4-12b|Llama Guard 4 12B|163840||16384
nvidia|meta/muse-glimmer-30b|Muse Glimmer 30B|131072||131072
nvidia|minimaxai/minimax-m3.1-flash|MiniMax-M3.1-Flash|262144||262144
nvidia|mistralai/magistral-small-2506|Magistral Small 2506|32768|32768|32768
nvidia|mistralai/mistral-7b-instruct-v0.3|Mistral-7B-Instruct-v0.3|65536||65536
nvidia|mistralai/mistral-medium-3-instruct|Mistral Medium 3|131072|131072|32768
nvidia|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
nvidia|moonshotai/kimi-k3|Kimi K3|1048576||1048576
nvidia|nvidia/bevformer|bevformer|128000||8192
nvidia|nvidia/cosmos-reason2-8b|Cosmos Reason2 8B|131072||16384
nvidia|nvidia/llama-3.1-nemotron-70b-instruct|Llama 3.1 Nemotron 70B Instruct|128000||8192
nvidia|nvidia/llama-3.1-nemotron-safety-guard-8b-v3|llama-3.1-nemotron-safety-guard-8b-v3|128000||4096
nvidia|nvidia/llama-3.1-nemotron-ultra-253b-v1|Llama 3.1 Nemotron Ultra 253B|128000||16384
nvidia|nvidia/llama-nemotron-embed-vl-1b-v2|llama-nemotron-embed-vl-1b-v2|8192||2048
nvidia|nvidia/llama-nemotron-rerank-vl-1b-v2|llama-nemotron-rerank-vl-1b-v2|10240||4096
nvidia|nvidia/nemotron-3-nano-omni-30b-a3b-reasoning|Nemotron 3 Nano Omni|256000||65536
nvidia|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|1000000||65536
nvidia|nvidia/nemotron-3.5-content-safety|Nemotron 3.5 Content Safety|128000||8192
nvidia|nvidia/nemotron-3.5-lightning-30b-a3b|Nemotron 3.5 Lightning 30B A3B|262144||262144
nvidia|nvidia/nemotron-3.5-super-vl-120b-a12b|Nemotron 3.5 Super VL 120B A12B|1048576||8192
nvidia|nvidia/nemotron-voicechat|nemotron-voicechat|128000||8192
nvidia|nvidia/rerank-qa-mistral-4b|rerank-qa-mistral-4b|128000||4096
nvidia|nvidia/riva-translate-4b-instruct-v1.1|riva-translate-4b-instruct-v1_1|128000||4096
nvidia|nvidia/sparsedrive|sparsedrive|128000||8192
nvidia|nvidia/streampetr|streampetr|128000||8192
nvidia|nvidia/usdcode|usdcode|128000||4096
nvidia|openai/gpt-oss-20b|GPT OSS 20B|131072||131072
nvidia|openai/whisper-large-v3|Whisper Large v3|448||448
nvidia|poolside/laguna-xs-2.1|Laguna XS 2.1|262144||16384
nvidia|stepfun-ai/step-5-preview|Step 5 Preview|1048576|1048576|1048576
nvidia|z-ai/glm-5.3|GLM-5.3|1000000||131072
nvidia|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
oathbreaker|oathbreaker-glm-5.3|Oathbreaker GLM-5.3 Abliterated|131072||32768
oathbreaker|oathbreaker-glm-5.3-flash|Oathbreaker GLM-5.3 Flash Abliterated|131072||32768
obscurify|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
obscurify|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
obscurify|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
obscurify|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
obscurify|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
obscurify|meta-llama/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|128000||4096
obscurify|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||512000
obscurify|moonshotai/kimi-k2-0905|Kimi K2 Instruct 0905|262144||98304
obscurify|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
obscurify|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
obscurify|qwen/qwen3-coder|Qwen3-Coder 480B-A35B Instruct|262000||65536
obscurify|qwen/qwen3.8-27b|Qwen3.8 27B|262144||32768
obscurify|x-ai/grok-4.7|Grok 4.7|500000||500000
obscurify|z-ai/glm-5.3|GLM-5.3|1000000||131072
obscurify|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
oci|meta.llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|128000||4096
oci|meta.llama-4-maverick-17b-128e-instruct-fp8|Llama 4 Maverick 17B Instruct|512000||16384
oci|meta.llama-4-scout-17b-16e-instruct|Llama 4 Scout 17B Instruct|192000||16384
oci|openai.gpt-oss-120b|GPT OSS 120B|128000||16384
oci|openai.gpt-oss-20b|GPT OSS 20B|128000||16384
oci|xai.grok-4.20-non-reasoning|Grok 4.20 (Non-Reasoning)|1000000||30000
oci|xai.grok-4.20-reasoning|Grok 4.20 (Reasoning)|1000000||30000
oci|xai.grok-4.3|Grok 4.3|1000000||30000
oci|xai.grok-4.6|Grok 4.6|500000||500000
ofox|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
ofox|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
ofox|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000||128000
ofox|anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
ofox|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
ofox|anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
ofox|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
ofox|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
ofox|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
ofox|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
ofox|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
ofox|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|200000||64000
ofox|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
ofox|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
ofox|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
ofox|bailian/qwen-flash|Qwen Flash|1000000||32768
ofox|bailian/qwen-max|Qwen Max|32768||8192
ofox|bailian/qwen-plus|Qwen Plus|1000000||32768
ofox|bailian/qwen-turbo|Qwen Turbo|128000||16384
ofox|bailian/qwen-vl-max|Qwen-VL Max|131072||8192
ofox|bailian/qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
ofox|bailian/qwen3-coder-next|Qwen3 Coder Next|262144||65536
ofox|bailian/qwen3-coder-plus|Qwen3 Coder Plus|1048576||65536
ofox|bailian/qwen3-max|Qwen3 Max|262144||65536
ofox|bailian/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|256000||64000
ofox|bailian/qwen3.5-27b|Qwen3.5 27B|262144||65536
ofox|bailian/qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
ofox|bailian/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|256000||64000
ofox|bailian/qwen3.5-flash|Qwen3.5 Flash|1000000||65536
ofox|bailian/qwen3.5-plus|Qwen3.5 Plus|1000000||65536
ofox|bailian/qwen3.6-27b|Qwen3.6 27B|256000||64000
ofox|bailian/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
ofox|bailian/qwen3.6-max-preview|Qwen3.6 Max Preview|262144||65536
ofox|bailian/qwen3.6-plus|Qwen3.6 Plus|1000000||65536
ofox|bailian/qwen3.7-max|Qwen3.7 Max|1000000||131072
ofox|bailian/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
ofox|bailian/qwen3.8-27b|Qwen3.8 27B|1131072||131072
ofox|bailian/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
ofox|bailian/qwen3.8-max|Qwen3.8 Max|1000000||131072
ofox|bailian/qwen3.8-max-0902|Qwen3.8 Max 0902|1000000||131072
ofox|deepseek/deepseek-v3.2|DeepSeek V3.2|128000||32000
ofox|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
ofox|deepseek/deepseek-v4-flash-0423|DeepSeek V4 Flash 0423|1000000||384000
ofox|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
ofox|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
ofox|deepseek/deepseek-v4-pro-0423|DeepSeek V4 Pro 0423|1000000||384000
ofox|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
ofox|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
ofox|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
ofox|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
ofox|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
ofox|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
ofox|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
ofox|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
ofox|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
ofox|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
ofox|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
ofox|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
ofox|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
ofox|google/gemini-3.8-flash|Gemini 3.8 Flash|1000000||65536
ofox|google/gemini-4-argon|Gemini 4 Argon|1048576||65536
ofox|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
ofox|minimax/m2-her|MiniMax-M2 Her|65536||2048
ofox|minimax/minimax-m2|MiniMax-M2|204800||131072
ofox|minimax/minimax-m2.1|MiniMax-M2.1|204800||131072
ofox|minimax/minimax-m2.1-lightning|MiniMax-M2.1 Lightning|204800||131072
ofox|minimax/minimax-m2.5|MiniMax-M2.5|204800||131072
ofox|minimax/minimax-m2.5-lightning|MiniMax-M2.5 Lightning|204800||131072
ofox|minimax/minimax-m2.7|MiniMax-M2.7|204800||131072
ofox|minimax/minimax-m2.7-highspeed|MiniMax-M2.7-highspeed|204800||131072
ofox|minimax/minimax-m3|MiniMax-M3|1048576||512000
ofox|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
ofox|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
ofox|moonshotai/kimi-k2.7-code-highspeed|Kimi K2.7 Code Highspeed|262144||262144
ofox|moonshotai/kimi-k3|Kimi K3|1048576||1048576
ofox|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
ofox|openai/gpt-4.1|GPT-4.1|1047576||32768
ofox|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
ofox|openai/gpt-4o|GPT-4o|128000||16384
ofox|openai/gpt-4o-mini|GPT-4o mini|128000||16384
ofox|openai/gpt-5|GPT-5|400000|272000|128000
ofox|openai/gpt-5-mini|GPT-5 Mini|256000||32768
ofox|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
ofox|openai/gpt-5.1|GPT-5.1|400000|272000|128000
ofox|openai/gpt-5.1-codex-max|GPT-5.1 Codex Max|256000||128000
ofox|openai/gpt-5.1-codex-mini|GPT-5.1 Codex mini|256000||65536
ofox|openai/gpt-5.2|GPT-5.2|400000|272000|128000
ofox|openai/gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
ofox|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
ofox|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
ofox|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
ofox|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
ofox|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
ofox|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
ofox|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
ofox|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
ofox|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
ofox|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
ofox|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
ofox|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
ofox|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
ofox|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
ofox|qwen/qwen-flash|Qwen Flash|1000000||32000
ofox|qwen/qwen-max|Qwen Max|32000||8000
ofox|qwen/qwen-plus|Qwen Plus|1000000||32000
ofox|qwen/qwen-turbo|Qwen Turbo|128000||16000
ofox|qwen/qwen-vl-max|Qwen-VL Max|128000||8000
ofox|qwen/qwen3-coder-flash|Qwen3 Coder Flash|1000000||64000
ofox|qwen/qwen3-coder-next|Qwen3 Coder Next|256000||64000
ofox|qwen/qwen3-coder-plus|Qwen3 Coder Plus|1000000||64000
ofox|qwen/qwen3-max|Qwen3 Max|256000||64000
ofox|qwen/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|256000||64000
ofox|qwen/qwen3.5-27b|Qwen3.5 27B|256000||64000
ofox|qwen/qwen3.5-35b-a3b|Qwen3.5 35B-A3B|256000||64000
ofox|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|256000||64000
ofox|qwen/qwen3.5-flash|Qwen3.5 Flash|1000000||64000
ofox|qwen/qwen3.5-plus|Qwen3.5 Plus|1000000||64000
ofox|qwen/qwen3.6-27b|Qwen3.6 27B|256000||64000
ofox|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||64000
ofox|qwen/qwen3.6-max-preview|Qwen3.6 Max Preview|256000||64000
ofox|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||64000
ofox|qwen/qwen3.7-max|Qwen3.7 Max|1064000||64000
ofox|qwen/qwen3.7-plus|Qwen3.7 Plus|1064000||64000
ofox|qwen/qwen3.8-27b|Qwen3.8 27B|1131072||131072
ofox|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
ofox|qwen/qwen3.8-max|Qwen3.8 Max|1000000||131072
ofox|qwen/qwen3.8-max-0902|Qwen3.8 Max 0902|1000000||131072
ofox|volcengine/doubao-seed-2.0-code|Seed 2.0 Code|256000||128000
ofox|volcengine/doubao-seed-2.0-lite|Seed 2.0 Lite|256000||32000
ofox|volcengine/doubao-seed-2.0-mini|Seed 2.0 Mini|256000||32000
ofox|volcengine/doubao-seed-2.0-pro|Seed 2.0 Pro|256000||128000
ofox|volcengine/doubao-seed-2.1-pro|Seed 2.1 Pro|1024000||256000
ofox|volcengine/doubao-seed-2.1-turbo|Seed 2.1 Turbo|256000||256000
ofox|volcengine/doubao-seed-character|Seed Character|256000||256000
ofox|volcengine/doubao-seed-evolving|Seed Evolving|1024000||256000
ofox|x-ai/grok-4.1-fast|Grok 4.1 Fast|2000000||30000
ofox|x-ai/grok-4.20|Grok 4.20 (Reasoning)|2000000||128000
ofox|x-ai/grok-4.3|Grok 4.3|1000000||30000
ofox|x-ai/grok-4.5|Grok 4.5|500000||65536
ofox|x-ai/grok-4.6|Grok 4.6|500000||65536
ofox|x-ai/grok-4.7|Grok 4.7|500000||65536
ofox|z-ai/glm-4.6|GLM-4.6|204800||131072
ofox|z-ai/glm-4.7|GLM-4.7|204800||131072
ofox|z-ai/glm-4.7-flashx|GLM-4.7-FlashX|200000||128000
ofox|z-ai/glm-5|GLM-5|204800||131072
ofox|z-ai/glm-5-turbo|GLM-5-Turbo|200000||131072
ofox|z-ai/glm-5.1|GLM-5.1|200000||131072
ofox|z-ai/glm-5.2|GLM-5.2|1000000||131072
ofox|z-ai/glm-5.3|GLM-5.3|1000000||131072
ofox|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
ofox|z-ai/glm-5.3-flashx|GLM-5.3-FlashX|1000000||131072
ofox|z-ai/glm-5v-turbo|GLM-5V-Turbo|200000||131072
ollama-cloud|beam|Beam 1.0 501B A23B|1048576||131072
ollama-cloud|deepseek-v4-pro||1048576||65536
ollama-cloud|deepseek-v4-pro:0813|DeepSeek V4 Pro 0813|1048576||65536
ollama-cloud|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
ollama-cloud|deepseek-v4.1-flash:1017|DeepSeek V4.1 Flash 1017|1048576||384000
ollama-cloud|gemma4:31b||262144||262144
ollama-cloud|glm-5.2|GLM-5.2|976000||131072
ollama-cloud|glm-5.3|GLM-5.3|1048576||131072
ollama-cloud|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
ollama-cloud|gpt-oss:120b||131072||131072
ollama-cloud|gpt-oss:20b||131072||131072
ollama-cloud|inkling-2-small|Inkling 2 Small|1048576||131072
ollama-cloud|kimi-k2.6||262144||262144
ollama-cloud|kimi-k2.7-code||262144||262144
ollama-cloud|kimi-k3||1048576||1048576
ollama-cloud|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
ollama-cloud|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
ollama-cloud|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
ollama-cloud|minimax-m2.7||196608||196608
ollama-cloud|minimax-m3||512000||131072
ollama-cloud|minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||512000
ollama-cloud|mistral-large-3:675b||262144||262144
ollama-cloud|mistral-large-4|Mistral Large 4|1048576||262144
ollama-cloud|muse-spark-open|Muse Spark Open|1048576||131072
ollama-cloud|nemotron-3-nano:30b||1048576||131072
ollama-cloud|nemotron-3-super||262144||65536
ollama-cloud|nemotron-3-ultra||262144||128000
openai|gpt-3.5-turbo|GPT-3.5-turbo|16385||4096
openai|gpt-4|GPT-4|8192||8192
openai|gpt-4-turbo|GPT-4 Turbo|128000||4096
openai|gpt-4.1|GPT-4.1|1047576||32768
openai|gpt-4.1-fast|GPT-4.1 Fast|1047576||32768
openai|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
openai|gpt-4.1-mini-fast|GPT-4.1 mini Fast|1047576||32768
openai|gpt-4.1-nano|GPT-4.1 nano|1047576||32768
openai|gpt-4.1-nano-fast|GPT-4.1 nano Fast|1047576||32768
openai|gpt-4o|GPT-4o|128000||16384
openai|gpt-4o-2024-05-13|GPT-4o (2024-05-13)|128000||4096
openai|gpt-4o-2024-05-13-fast|GPT-4o (2024-05-13) Fast|128000||4096
openai|gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000||16384
openai|gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
openai|gpt-4o-fast|GPT-4o Fast|128000||16384
openai|gpt-4o-mini|GPT-4o mini|128000||16384
openai|gpt-4o-mini-fast|GPT-4o mini Fast|128000||16384
openai|gpt-5|GPT-5|400000|272000|128000
openai|gpt-5-fast|GPT-5 Fast|400000|272000|128000
openai|gpt-5-flex|GPT-5 Flex|400000|272000|128000
openai|gpt-5-mini|GPT-5 Mini|400000|272000|128000
openai|gpt-5-mini-fast|GPT-5 Mini Fast|400000|272000|128000
openai|gpt-5-mini-flex|GPT-5 Mini Flex|400000|272000|128000
openai|gpt-5-nano|GPT-5 Nano|400000|272000|128000
openai|gpt-5-nano-flex|GPT-5 Nano Flex|400000|272000|128000
openai|gpt-5-pro|GPT-5 Pro|400000|272000|272000
openai|gpt-5.1|GPT-5.1|400000|272000|128000
openai|gpt-5.1-fast|GPT-5.1 Fast|400000|272000|128000
openai|gpt-5.1-flex|GPT-5.1 Flex|400000|272000|128000
openai|gpt-5.2|GPT-5.2|400000|272000|128000
openai|gpt-5.2-fast|GPT-5.2 Fast|400000|272000|128000
openai|gpt-5.2-flex|GPT-5.2 Flex|400000|272000|128000
openai|gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
openai|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
openai|gpt-5.3-codex-fast|GPT-5.3 Codex Fast|400000|272000|128000
openai|gpt-5.3-codex-spark|GPT-5.3 Codex Spark|128000|100000|32000
openai|gpt-5.4|GPT-5.4|1050000|922000|128000
openai|gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
openai|gpt-5.4-flex|GPT-5.4 Flex|1050000|922000|128000
openai|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
openai|gpt-5.4-mini-fast|GPT-5.4 mini Fast|400000|272000|128000
openai|gpt-5.4-mini-flex|GPT-5.4 mini Flex|400000|272000|128000
openai|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
openai|gpt-5.4-nano-flex|GPT-5.4 nano Flex|400000|272000|128000
openai|gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
openai|gpt-5.5|GPT-5.5|1050000|922000|128000
openai|gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
openai|gpt-5.5-flex|GPT-5.5 Flex|1050000|922000|128000
openai|gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
openai|gpt-5.6|GPT-5.6|1050000|922000|128000
openai|gpt-5.6-fast|GPT-5.6 Fast|1050000|922000|128000
openai|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
openai|gpt-5.6-luna-fast|GPT-5.6 Luna Fast|1050000|922000|128000
openai|gpt-5.6-luna-flex|GPT-5.6 Luna Flex|1050000|922000|128000
openai|gpt-5.6-luna-pro|GPT-5.6 Luna Pro|1050000|922000|128000
openai|gpt-5.6-pro|GPT-5.6 Pro|1050000|922000|128000
openai|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
openai|gpt-5.6-sol-fast|GPT-5.6 Sol Fast|1050000|922000|128000
openai|gpt-5.6-sol-flex|GPT-5.6 Sol Flex|1050000|922000|128000
openai|gpt-5.6-sol-pro|GPT-5.6 Sol Pro|1050000|922000|128000
openai|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
openai|gpt-5.6-terra-fast|GPT-5.6 Terra Fast|1050000|922000|128000
openai|gpt-5.6-terra-flex|GPT-5.6 Terra Flex|1050000|922000|128000
openai|gpt-5.6-terra-pro|GPT-5.6 Terra Pro|1050000|922000|128000
openai|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
openai|gpt-6-astra-fast|GPT-6 Astra Fast|1050000|922000|128000
openai|gpt-6-astra-flex|GPT-6 Astra Flex|1050000|922000|128000
openai|gpt-6-astra-pro|GPT-6 Astra Pro|1050000|922000|128000
openai|gpt-6-astra-ultrafast|GPT-6 Astra Ultrafast|1050000|922000|128000
openai|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
openai|gpt-6-luna-fast|GPT-6 Luna Fast|1050000|922000|128000
openai|gpt-6-luna-flex|GPT-6 Luna Flex|1050000|922000|128000
openai|gpt-6-luna-pro|GPT-6 Luna Pro|1050000|922000|128000
openai|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
openai|gpt-6-sol-fast|GPT-6 Sol Fast|1050000|922000|128000
openai|gpt-6-sol-flex|GPT-6 Sol Flex|1050000|922000|128000
openai|gpt-6-sol-pro|GPT-6 Sol Pro|1050000|922000|128000
openai|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
openai|gpt-6.1-sol-fast|GPT-6.1 Sol Fast|1050000|922000|128000
openai|gpt-6.1-sol-flex|GPT-6.1 Sol Flex|1050000|922000|128000
openai|gpt-6.1-sol-pro|GPT-6.1 Sol Pro|1050000|922000|128000
openai|gpt-6.1-sol-ultrafast|GPT-6.1 Sol Ultrafast|1050000|922000|128000
openai|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
openai|gpt-6.1-terra-fast|GPT-6.1 Terra Fast|1050000|922000|128000
openai|gpt-6.1-terra-flex|GPT-6.1 Terra Flex|1050000|922000|128000
openai|gpt-6.1-terra-pro|GPT-6.1 Terra Pro|1050000|922000|128000
openai|gpt-daybreak-blue-latest|Daybreak Blue|1050000|922000|128000
openai|gpt-daybreak-red-latest|Daybreak Red|400000|272000|128000
openai|gpt-realtime-2.1|GPT-Realtime-2.1|128000|96000|32000
openai|o1||200000||100000
openai|o1-pro||200000||100000
openai|o3||200000||100000
openai|o3-fast|o3 Fast|200000||100000
openai|o3-flex|o3 Flex|200000||100000
openai|o3-mini||200000||100000
openai|o3-pro||200000||100000
openai|o4-mini||200000||100000
openai|o4-mini-fast|o4-mini Fast|200000||100000
openai|o4-mini-flex|o4-mini Flex|200000||100000
openai|text-embedding-3-large||8191||3072
openai|text-embedding-3-small||8191||1536
openai|text-embedding-ada-002||8192||1536
opencode|beam-free|Beam Free|1048576||131072
opencode|big-pickle|Big Pickle|200000|160000|32000
opencode|deepseek-v4.1-flash-free|DeepSeek V4.1 Flash Free|200000||32000
opencode|flint-40b-free|Flint 40B Free|262144||65536
opencode|glm-5.3-flash-free|GLM-5.3-Flash Free|200000||32000
opencode|hy4-flash-free|Hy4 flash Free|1048576|983040|65536
opencode|iceman-free|Iceman Free|262144||131072
opencode|inkling-2-small-free|Inkling 2 Small Free|1048576||131072
opencode|longcat-2.5-free|LongCat 2.5 Free|1000000||262144
opencode|mimo-v2.6-flash-free|MiMo-V2.6-Flash Free|200000||32000
opencode|nemotron-3.5-lightning-free|Nemotron 3.5 Lightning Free|262144||262144
opencode|nemotron-3.5-super-vl-free|Nemotron 3.5 Super VL Free|1048576|1048576|131072
opencode-go|beam-free|Beam Free|1048576||131072
opencode-go|cat-jam-free|Cat Jam Free|1048576||131072
opencode-go|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
opencode-go|crouton-alpha-free|Crouton Alpha Free|1048576||270000
opencode-go|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
opencode-go|deepseek-v4.1-flash|DeepSeek V4.1 Flash 1017|1000000||384000
opencode-go|gemini-4-argon|Gemini 4 Argon|1048576||65536
opencode-go|gemini-4-argon-contributor|Gemini 4 Argon Contributor|1048576||65536
opencode-go|glm-5.2|GLM-5.2|1000000||131072
opencode-go|glm-5.3|GLM-5.3|1000000||131072
opencode-go|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
opencode-go|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
opencode-go|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
opencode-go|grok-4.7|Grok 4.7|500000||500000
opencode-go|hy3|Hy3|256000|192000|128000
opencode-go|hy4|Hy4|1048576|983010|65536
opencode-go|hy4-flash-free|Hy4 flash Free|1048576|983040|65536
opencode-go|hy4-preview|Hy4 preview|1024000||64000
opencode-go|iceman-contributor-free|Iceman Contributor Free|262144||131072
opencode-go|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
opencode-go|kimi-k3|Kimi K3|1048576||1048576
opencode-go|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
opencode-go|longcat-2.0|LongCat-2.0|1000000||131072
opencode-go|longcat-2.5-free|LongCat 2.5 Free|1000000||262144
opencode-go|longcat-2.5-preview-free|LongCat 2.5 Preview Free|1000000||131072
opencode-go|mimo-v2.5|MiMo V2.5|1000000||128000
opencode-go|mimo-v2.5-pro|MiMo V2.5 Pro|1048576||128000
opencode-go|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
opencode-go|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
opencode-go|minimax-m2.7|MiniMax-M2.7|204800||131072
opencode-go|minimax-m3|MiniMax-M3|1000000||131072
opencode-go|minimax-m3.1-flash|MiniMax M3.1 Flash|1000000||512000
opencode-go|minimax-m3.1-flash-free|MiniMax M3.1 Flash Free|1000000||512000
opencode-go|muse-spark-1.2-contributor|Muse Spark 1.2 Contributor|1048576||131072
opencode-go|muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||131072
opencode-go|qwen3.7-plus|Qwen3.7 Plus|1000000||65536
opencode-go|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
opencode-go|qwen3.8-max|Qwen3.8 Max|1000000||131072
opencode-go|qwen4-max|Qwen4 Max|1000000||262144
opencode-go|space-bunny|Space Bunny|1048576|524288|524288
opencode-go|step-5-preview|Step 5 Preview|1000000|1000000|65536
opencode-go|step-5-preview-free|Step 5 Preview Free|1000000|1000000|65536
openreason|deepseek-ai/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
openreason|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
openreason|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
openrouter|aion-labs/aion-2.0|Aion-2.0|131072||32768
openrouter|aion-labs/aion-3.0|Aion-3.0|131072||32768
openrouter|aion-labs/aion-3.0-mini|Aion-3.0-Mini|131072||32768
openrouter|aion-labs/aion-3.5|Aion 3.5|262144||32768
openrouter|aion-labs/aion-3.5-mini|Aion 3.5 Mini|262144||32768
openrouter|aion-labs/aion-rp-llama-3.1-8b|Aion-RP 1.0 (8B)|32768||29491
openrouter|amazon/nova-2-lite-v1|Nova 2 Lite|1000000||65535
openrouter|amazon/nova-lite-v1|Nova Lite 1.0|300000||5120
openrouter|amazon/nova-micro-v1|Nova Micro 1.0|128000||5120
openrouter|amazon/nova-premier-v1|Nova Premier 1.0|1000000||32000
openrouter|amazon/nova-pro-v1|Nova Pro 1.0|300000||5120
openrouter|anthracite-org/magnum-v4-72b|Magnum v4 72B|32768||4096
openrouter|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
openrouter|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
openrouter|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000||128000
openrouter|anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
openrouter|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
openrouter|anthropic/claude-opus-4.1|Claude Opus 4.1 (latest)|200000||32000
openrouter|anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
openrouter|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
openrouter|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
openrouter|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
openrouter|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
openrouter|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
openrouter|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|1000000||64000
openrouter|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
openrouter|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
openrouter|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
openrouter|baidu/ernie-5.5-flash-preview:free|ERNIE-5.5-Flash-Preview (free)|1024000||921600
openrouter|baidu/ernie-light-dt-1.0-intl|ERNIE-Light-DT-1.0|1024000||131072
openrouter|bytedance-seed/seed-2-1-turbo|Seed 2.1 Turbo|262144||235929
openrouter|bytedance-seed/seed-2.0-lite|Seed 2.0 Lite|262144||131072
openrouter|bytedance-seed/seed-2.0-mini|Seed 2.0 Mini|262144||131072
openrouter|bytedance/ui-tars-1.5-7b|UI-TARS 7B|128000||2048
openrouter|cognitivecomputations/dolphin-mistral-24b-venice-edition|Uncensored|128000||8192
openrouter|cohere/command-a|Command A|256000||8192
openrouter|cohere/command-a-plus|Command A+|192000||64000
openrouter|cohere/command-r-08-2024|Command R|128000||4000
openrouter|cohere/command-r-plus-08-2024|Command R+|128000||4000
openrouter|cohere/command-r7b-12-2024|Command R7B|128000||4000
openrouter|cohere/north-mini-code:free|North Mini Code (free)|256000||64000
openrouter|deepseek/deepseek-chat|DeepSeek Chat|163840||16000
openrouter|deepseek/deepseek-chat-v3-0324|DeepSeek V3 0324|163840||115200
openrouter|deepseek/deepseek-chat-v3.1|DeepSeek V3.1|163840||147456
openrouter|deepseek/deepseek-r1-0528|DeepSeek R1 0528|163840||32768
openrouter|deepseek/deepseek-v3.1-terminus|DeepSeek V3.1 Terminus|163840||147456
openrouter|deepseek/deepseek-v3.2|DeepSeek V3.2|163840||147456
openrouter|deepseek/deepseek-v3.2-exp|DeepSeek V3.2 Exp|163840||147456
openrouter|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1048576||393216
openrouter|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||384000
openrouter|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1048576||943717
openrouter|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1048576||393216
openrouter|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||943718
openrouter|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
openrouter|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||943718
openrouter|dots-studio/dots-3-note-preview:free|Dots3-Note Preview (free)|512000||460800
openrouter|elorian/glimpse|Glimpse|262144||256000
openrouter|fireworks/ember-1|Ember-1|1048576||943718
openrouter|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65535
openrouter|google/gemini-2.5-flash-image|Nano Banana|32768||8192
openrouter|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65535
openrouter|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
openrouter|google/gemini-2.5-pro-preview|Gemini 2.5 Pro Preview 06-05|1048576||65536
openrouter|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
openrouter|google/gemini-3-pro-image|Nano Banana Pro|131072||32768
openrouter|google/gemini-3-pro-image-preview|Nano Banana Pro Preview|65536||32768
openrouter|google/gemini-3.1-flash-image|Nano Banana 2|131072||32768
openrouter|google/gemini-3.1-flash-image-preview|Nano Banana 2 Preview|65536||58982
openrouter|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
openrouter|google/gemini-3.1-flash-lite-image|Nano Banana 2 Lite|65536||58982
openrouter|google/gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
openrouter|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
openrouter|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
openrouter|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
openrouter|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
openrouter|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
openrouter|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
openrouter|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
openrouter|google/gemini-4-argon|Gemini 4 Argon|1048576||943718
openrouter|google/gemini-4-carbon|Gemini 4 Carbon|1048576||943718
openrouter|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||943718
openrouter|google/gemini-nano-banana-2.1|Nano Banana 2.1|65536||58982
openrouter|google/gemini-omni-1.1-flash|Gemini Omni 1.1 Flash|131072||65536
openrouter|google/gemini-omni-1.2-flash|Gemini Omni 1.2 Flash|131072||65536
openrouter|google/gemma-2-27b-it|Gemma 2 27B|8192||2048
openrouter|google/gemma-3-12b-it|Gemma 3 12B IT|131072||16384
openrouter|google/gemma-3-27b-it|Gemma 3 27B IT|131072||117964
openrouter|google/gemma-3-4b-it|Gemma 3 4B IT|131072||16384
openrouter|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||235929
openrouter|google/gemma-4-26b-a4b-it:free|Gemma 4 26B A4B (free)|262144||32768
openrouter|google/gemma-4-31b-it|Gemma 4 31B IT|262144||16384
openrouter|google/gemma-4-31b-it:free|Gemma 4 31B (free)|262144||32768
openrouter|google/lyria-3-clip-preview|Lyria 3 Clip Preview|1048576||65536
openrouter|google/lyria-3-pro-preview|Lyria 3 Pro Preview|1048576||65536
openrouter|gryphe/mythomax-l2-13b|MythoMax L2 13B|8192||3686
openrouter|ibm-granite/granite-4.2-8b|Granite 4.2 8B|131072||117964
openrouter|inclusionai/ling-3.0-flash|Ling 3.0 Flash|262144||32768
openrouter|inclusionai/ling-3.0-flash-vl|Ling 3.0 Flash VL|131072||32768
openrouter|inclusionai/ling-3.0-tiny|Ling 3.0 Tiny|262144||250000
openrouter|inclusionai/ling-3.1-flash|Ling 3.1 Flash|1000000||262144
openrouter|inclusionai/ling-3.2-flash:free|Ling 3.2 Flash (free)|1048576||262144
openrouter|inference-net/schematron-v2-small|Schematron V2 Small|128000||8192
openrouter|inference-net/schematron-v2-turbo|Schematron V2 Turbo|128000||8192
openrouter|kt/midm-k-3.0-pro|Mi:dm K 3.0 Pro|261795||235615
openrouter|liquid/lfm-2.5-24b-a2b|LFM2.5-24B-A2B|128000||8192
openrouter|liquid/lfm-3-1.7b|LFM3-1.7B|262144||8192
openrouter|liquid/lfm-3-1.7b:free|LFM3-1.7B (free)|262144||8192
openrouter|mancer/weaver|Weaver (alpha)|8000||6000
openrouter|meituan/longcat-2.0|LongCat-2.0|1048756||262144
openrouter|meta-llama/llama-3.1-70b-instruct|Llama-3.1-70B-Instruct|131072||8192
openrouter|meta-llama/llama-3.1-8b-instruct|Llama-3.1-8B-Instruct|131072||16384
openrouter|meta-llama/llama-3.2-1b-instruct|Llama 3.2 1B Instruct|60000||54000
openrouter|meta-llama/llama-3.2-3b-instruct|Llama 3.2 3B Instruct|131072||72000
openrouter|meta-llama/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|131072||115200
openrouter|meta-llama/llama-4-maverick|Llama 4 Maverick|524288||32768
openrouter|meta-llama/llama-4-scout|Llama 4 Scout|327680||16384
openrouter|meta-llama/llama-guard-4-12b|Llama Guard 4 12B|163840||16384
openrouter|meta/muse-ember|Muse Ember|1048576||943718
openrouter|meta/muse-glimmer-30b|Muse Glimmer 30B|131072||117964
openrouter|meta/muse-spark-1.1|Muse Spark 1.1|1048576||943718
openrouter|meta/muse-spark-1.2|Muse Spark 1.2|1048576||943718
openrouter|meta/muse-spark-1.2-contributor|Muse Spark 1.2 Contributor|1048576||943718
openrouter|meta/muse-spark-1.3|Muse Spark 1.3|1048576||943718
openrouter|meta/muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||943718
openrouter|meta/muse-spark-open|Muse Spark Open|1048576||943718
openrouter|meta/muse-wonder|Muse Wonder|1048576||943718
openrouter|microsoft/phi-4|Phi 4|16384||14745
openrouter|minimax/minimax-m2.5|MiniMax-M2.5|198000||176947
openrouter|minimax/minimax-m2.7|MiniMax-M2.7|196608||176947
openrouter|minimax/minimax-m3|MiniMax-M3|1048576||512000
openrouter|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1048576||524288
openrouter|mistralai/codestral-2508|Codestral 25.08|256000||204800
openrouter|mistralai/devstral-2512|Devstral 2|262144||209715
openrouter|mistralai/ministral-14b-2512|Ministral 3 14B 2512|262144||209715
openrouter|mistralai/ministral-3b-2512|Ministral 3 3B 2512|131072||104857
openrouter|mistralai/ministral-8b-2512|Ministral 3 8B 2512|262144||209715
openrouter|mistralai/mistral-large|Mistral Large|128000||102400
openrouter|mistralai/mistral-large-2407|Mistral Large 2407|131072||104857
openrouter|mistralai/mistral-large-2512|Mistral Large 3|262144||209715
openrouter|mistralai/mistral-large-4-0|Mistral Large 4|1048576||262144
openrouter|mistralai/mistral-medium-3|Mistral Medium 3|131072||104857
openrouter|mistralai/mistral-medium-3-5|Mistral Medium 3.5|262144||209715
openrouter|mistralai/mistral-medium-3.1|Mistral Medium 3.1|131072||104857
openrouter|mistralai/mistral-nemo|Mistral Nemo|131072||16384
openrouter|mistralai/mistral-saba|Saba|32768||26214
openrouter|mistralai/mistral-small-24b-instruct-2501|Mistral Small 3|32768||16384
openrouter|mistralai/mistral-small-2603|Mistral Small 4|262144||209715
openrouter|mistralai/mistral-small-3.1-24b-instruct|Mistral Small 3.1 24B|128000||102400
openrouter|mistralai/mistral-small-3.2-24b-instruct|Mistral Small 3.2 24B|256000||26214
openrouter|mistralai/mixtral-8x22b-instruct|Mixtral 8x22B Instruct|65536||52428
openrouter|mistralai/voxtral-small-24b-2507|Voxtral Small 24B 2507|32768||26214
openrouter|moondream/moondream3-preview|Moondream 3 Preview|32000||4096
openrouter|moondream/moondream3.1-9b-a2b|Moondream 3.1|32000||4096
openrouter|moonshotai/kimi-k2|Kimi K2 0711|131072||98304
openrouter|moonshotai/kimi-k2-0905|Kimi K2 Instruct 0905|262144||98304
openrouter|moonshotai/kimi-k2-thinking|Kimi K2 Thinking|262144||98304
openrouter|moonshotai/kimi-k2.5|Kimi K2.5|262144||235929
openrouter|moonshotai/kimi-k2.6|Kimi K2.6|262144||235929
openrouter|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||235929
openrouter|moonshotai/kimi-k3|Kimi K3|1048576||943718
openrouter|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||943718
openrouter|morph/morph-v3-fast|Morph V3 Fast|262144||131072
openrouter|morph/morph-v3-large|Morph V3 Large|262144||131072
openrouter|motif-technologies/motif-3|Motif 3|262144||235929
openrouter|nex-agi/nex-n2.5-mini|Nex-N2.5-Mini|262144||235929
openrouter|nex-agi/nex-n2.5-pro|Nex-N2.5-Pro|262144||235929
openrouter|nex-agi/nex-n2.6|Nex-N2.6|262144||235929
openrouter|nousresearch/hermes-4-405b|Hermes 4 405B|131072||117964
openrouter|nvidia/nemotron-3-nano-30b-a3b|Nemotron 3 Nano 30B A3B|262144||235929
openrouter|nvidia/nemotron-3-nano-omni-30b-a3b-reasoning:free|Nemotron 3 Nano Omni (free)|256000||65536
openrouter|nvidia/nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B|262144||16384
openrouter|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|262144||16384
openrouter|nvidia/nemotron-3-ultra-550b-a55b:free|Nemotron 3 Ultra (free)|1000000||65536
openrouter|nvidia/nemotron-3.5-content-safety|Nemotron 3.5 Content Safety|131072||117964
openrouter|nvidia/nemotron-3.5-lightning|Nemotron 3.5 Lightning 30B A3B|1048576||235929
openrouter|nvidia/nemotron-3.5-lightning:free|Nemotron 3.5 Lightning (free)|1000000||65536
openrouter|nvidia/nemotron-3.5-super-vl|Nemotron 3.5 Super VL|1048576||235929
openrouter|nvidia/nemotron-3.5-super-vl:free|Nemotron 3.5 Super VL (free)|1000000||131072
openrouter|openai/gpt-3.5-turbo-0613|GPT-3.5 Turbo (older v0613)|4095||3685
openrouter|openai/gpt-3.5-turbo-16k|GPT-3.5 Turbo 16k|16385||4096
openrouter|openai/gpt-4|GPT-4|8191||4096
openrouter|openai/gpt-4.1|GPT-4.1|1047576||32768
openrouter|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
openrouter|openai/gpt-4.1-nano|GPT-4.1 nano|1047576||942818
openrouter|openai/gpt-4o|GPT-4o|128000||16384
openrouter|openai/gpt-4o-2024-05-13|GPT-4o (2024-05-13)|128000||4096
openrouter|openai/gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000||16384
openrouter|openai/gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
openrouter|openai/gpt-4o-mini|GPT-4o mini|128000||16384
openrouter|openai/gpt-4o-mini-2024-07-18|GPT-4o-mini (2024-07-18)|128000||16384
openrouter|openai/gpt-5|GPT-5|400000|272000|128000
openrouter|openai/gpt-5-image|GPT-5 Image|400000||128000
openrouter|openai/gpt-5-image-mini|GPT-5 Image Mini|400000||128000
openrouter|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
openrouter|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
openrouter|openai/gpt-5-pro|GPT-5 Pro|400000|272000|128000
openrouter|openai/gpt-5.1|GPT-5.1|400000|272000|128000
openrouter|openai/gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
openrouter|openai/gpt-5.1-codex-max|GPT-5.1 Codex Max|400000|272000|128000
openrouter|openai/gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
openrouter|openai/gpt-5.2|GPT-5.2|400000|272000|128000
openrouter|openai/gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
openrouter|openai/gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
openrouter|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
openrouter|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
openrouter|openai/gpt-5.4-image-2|GPT-5.4 Image 2|272000||128000
openrouter|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
openrouter|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
openrouter|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
openrouter|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
openrouter|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
openrouter|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
openrouter|openai/gpt-5.6-luna-pro|GPT-5.6 Luna Pro|1050000|922000|128000
openrouter|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
openrouter|openai/gpt-5.6-sol-pro|GPT-5.6 Sol Pro|1050000|922000|128000
openrouter|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
openrouter|openai/gpt-5.6-terra-pro|GPT-5.6 Terra Pro|1050000|922000|128000
openrouter|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
openrouter|openai/gpt-6-astra-pro|GPT-6 Astra Pro|1050000||128000
openrouter|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
openrouter|openai/gpt-6-luna-pro|GPT-6 Luna Pro|1050000||128000
openrouter|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
openrouter|openai/gpt-6-sol-pro|GPT-6 Sol Pro|1050000||128000
openrouter|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
openrouter|openai/gpt-6.1-sol-pro|GPT-6.1 Sol Pro|1050000||128000
openrouter|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
openrouter|openai/gpt-6.1-terra-pro|GPT-6.1 Terra Pro|1050000||128000
openrouter|openai/gpt-audio|GPT-Audio|128000||16384
openrouter|openai/gpt-audio-mini|GPT-Audio Mini|128000||16384
openrouter|openai/gpt-chat-latest|GPT Chat Latest|400000||128000
openrouter|openai/gpt-oss-120b|GPT OSS 120B|131072||65536
openrouter|openai/gpt-oss-20b|GPT OSS 20B|131072||117964
openrouter|openai/gpt-oss-safeguard-20b|GPT OSS Safeguard 20B|131072||65536
openrouter|openai/o3|o3|200000||100000
openrouter|openai/o3-pro|o3-pro|200000||100000
openrouter|openrouter/auto|Auto Router|2000000||2000000
openrouter|openrouter/bodybuilder|Body Builder (beta)|128000||128000
openrouter|openrouter/free|Free Models Router|200000|200000|8000
openrouter|openrouter/fusion|Fusion|1000000||128000
openrouter|openrouter/pareto-code|Pareto Code Router|2000000||200000
openrouter|particle-ai/particle-1|Particle-1|1048576||131072
openrouter|particle-ai/particle-1:free|Particle-1 (free)|1048576||131072
openrouter|perceptron/perceptron-mk1|Perceptron Mk1|32768||8192
openrouter|perceptron/perceptron-mk1.5|Perceptron Mk1.5|36864||8192
openrouter|perplexity/sonar|Sonar|127072||114364
openrouter|perplexity/sonar-deep-research|Sonar Deep Research|128000||115200
openrouter|perplexity/sonar-pro|Sonar Pro|200000||8000
openrouter|perplexity/sonar-pro-search|Sonar Pro Search|200000||8000
openrouter|perplexity/sonar-reasoning-pro|Sonar Reasoning Pro|128000||115200
openrouter|prism-ml/ternary-bonsai-2-27b|Ternary Bonsai 2 27B|262144||32768
openrouter|prism-ml/ternary-bonsai-2-9b|Ternary Bonsai 2 9B|262144||65536
openrouter|qwen/qwen-2.5-72b-instruct|Qwen2.5 72B Instruct|32768||16384
openrouter|qwen/qwen-2.5-coder-32b-instruct|Qwen2.5-Coder-32B-Instruct|32768||29491
openrouter|qwen/qwen-plus|Qwen Plus|1000000||32768
openrouter|qwen/qwen2.5-vl-72b-instruct|Qwen2.5-VL 72B Instruct|128000||115200
openrouter|qwen/qwen3-14b|Qwen3 14B|40960||16384
openrouter|qwen/qwen3-235b-a22b-2507|Qwen3 235B A22B Instruct 2507|262144||117964
openrouter|qwen/qwen3-235b-a22b-thinking-2507|Qwen3 235B-A22B Thinking 2507|128000||16384
openrouter|qwen/qwen3-30b-a3b|Qwen3 30B A3B|40960||16384
openrouter|qwen/qwen3-30b-a3b-instruct-2507|Qwen3 30B-A3B Instruct 2507|262144||235929
openrouter|qwen/qwen3-32b|Qwen3 32B|131072||16384
openrouter|qwen/qwen3-coder|Qwen3 Coder 480B A35B|262144||65536
openrouter|qwen/qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|262144||235929
openrouter|qwen/qwen3-coder-flash|Qwen3 Coder Flash|1000000||65536
openrouter|qwen/qwen3-coder-next|Qwen3 Coder Next|262144||235929
openrouter|qwen/qwen3-next-80b-a3b-instruct|Qwen3-Next 80B-A3B Instruct|262144||16384
openrouter|qwen/qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|262144||32768
openrouter|qwen/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct|262144||16384
openrouter|qwen/qwen3-vl-8b-instruct|Qwen3 VL 8B Instruct|262144||235929
openrouter|qwen/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
openrouter|qwen/qwen3.5-27b|Qwen3.5 27B|262144||81920
openrouter|qwen/qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||81920
openrouter|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||81920
openrouter|qwen/qwen3.5-9b|Qwen3.5 9B|262144||40960
openrouter|qwen/qwen3.5-flash-02-23|Qwen3.5-Flash|1000000||65536
openrouter|qwen/qwen3.5-plus-02-15|Qwen3.5 Plus 2026-02-15|1000000||65536
openrouter|qwen/qwen3.5-plus-20260420|Qwen3.5 Plus 2026-04-20|1000000||65536
openrouter|qwen/qwen3.6-27b|Qwen3.6 27B|262144||81920
openrouter|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||235929
openrouter|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
openrouter|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||65536
openrouter|qwen/qwen3.7-flash|Qwen3.7 Flash|1000000|991808|65536
openrouter|qwen/qwen3.7-max|Qwen3.7 Max|1000000||131072
openrouter|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||131072
openrouter|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|1048576||131072
openrouter|qwen/qwen3.8-27b|Qwen3.8 27B|1024000||235929
openrouter|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
openrouter|qwen/qwen3.8-max-0902|Qwen3.8 Max 0902|1000000||131072
openrouter|qwen/qwen3.8-max-prime|Qwen 3.8 Max Prime|1000000||131072
openrouter|qwen/qwen3.8-omni-flash|Qwen3.8 Omni Flash|1000000||131072
openrouter|qwen/qwen4-max|Qwen4 Max|1000000||131072
openrouter|recursive/flint-v1.0:free|Flint (free)|262144||235929
openrouter|reflection/beam-1.0-501b-a23b|Beam 1.0 501B A23B|1048576||943718
openrouter|rekaai/reka-edge|Reka Edge|16384||14745
openrouter|rekaai/reka-flash-3|Reka Flash 3|65536||58982
openrouter|relace/relace-apply-3|Relace Apply 3|256000||128000
openrouter|relace/relace-search|Relace Search|256000||128000
openrouter|ricursiveai/ripple-65b-preview|Ripple 65B Preview|1048576||131072
openrouter|sakana/fugu-max|Fugu Max|1000000||128000
openrouter|sakana/fugu-ultra|Fugu Ultra|1000000||128000
openrouter|sakana/fugu-ultra-v2|Fugu Ultra v2|1000000||128000
openrouter|sakana/sakana-namazu|Sakana Namazu|262144||65536
openrouter|sao10k/l3-lunaris-8b|Llama 3 8B Lunaris|8192||7372
openrouter|sao10k/l3.1-euryale-70b|Llama 3.1 Euryale 70B v2.2|131072||16384
openrouter|scaledown/extract|Extract|1000000||900000
openrouter|scaledown/summarize|Summarize|1000000||4000
openrouter|stepfun/step-3.7-flash|Step 3.7 Flash|262144|256000|230400
openrouter|stepfun/step-5-preview|Step 5 Preview|1000000|1000000|64000
openrouter|tencent/hy-mt2-1.8b|Hy-MT2-1.8B|8192||4096
openrouter|tencent/hy-mt2-30b-a3b|Hy-MT2-30B-A3B|8192||4096
openrouter|tencent/hy-mt2-7b|Hy-MT2-7B|8192||4096
openrouter|tencent/hy3|Hy3|262144|192000|128000
openrouter|tencent/hy3-preview|Hy3 preview|262144||235929
openrouter|tencent/hy4|Hy4|1048576|983010|65536
openrouter|tencent/hy4-flash|Hy4 flash|1048576|983040|65536
openrouter|tencent/hy4-preview|Hy4 preview|1048576||64000
openrouter|thedrummer/cydonia-24b-v4.1|Cydonia 24B V4.1|131072||117964
openrouter|thedrummer/skyfall-36b-v2|Skyfall 36B V2|32768||29491
openrouter|thedrummer/unslopnemo-12b|UnslopNemo 12B|1024000||819200
openrouter|thinkingmachines/inkling|Inkling|524288||471859
openrouter|thinkingmachines/inkling-2-small|Inkling 2 Small|1048576||943718
openrouter|thinkingmachines/inkling-2-small:free|Inkling 2 Small (free)|1048576||131072
openrouter|thinkingmachines/inkling-small|Inkling Small|524288||262144
openrouter|unbiased/pareto-26.10|Pareto 26.10|1048576||131072
openrouter|unbiased/pareto-26.10-preview|Pareto 26.10 Preview|1048576||131072
openrouter|unbiased/pareto-26.9|Pareto 26.9|262144||131072
openrouter|undi95/remm-slerp-l2-13b|ReMM SLERP 13B|6144||5529
openrouter|upstage/solar-mini4|Solar Mini 4|524288||131072
openrouter|upstage/solar-pro4|Solar Pro 4|524288||131072
openrouter|writer/palmyra-x5|Palmyra X5|1040000||8192
openrouter|x-ai/grok-4.20|Grok 4.20|2000000||1800000
openrouter|x-ai/grok-4.20-multi-agent|Grok 4.20 Multi-Agent|2000000||1800000
openrouter|x-ai/grok-4.3|Grok 4.3|1000000||900000
openrouter|x-ai/grok-4.5|Grok 4.5|500000||450000
openrouter|x-ai/grok-4.6|Grok 4.6|500000||450000
openrouter|x-ai/grok-4.7|Grok 4.7|500000||450000
openrouter|x-ai/grok-build-0.1|Grok Build 0.1|256000||230400
openrouter|xiaomi/mimo-v2.5|MiMo-V2.5|1000000||65536
openrouter|xiaomi/mimo-v2.5-pro|MiMo-V2.5-Pro|1024000||131072
openrouter|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1050000||131072
openrouter|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1050000||131072
openrouter|xiaomi/mimo-v2.6-pro-ultraspeed|MiMo-V2.6-Pro-UltraSpeed|1048576||131072
openrouter|z-ai/glm-4.5|GLM-4.5|131072||98304
openrouter|z-ai/glm-4.5-air|GLM-4.5-Air|131072||98304
openrouter|z-ai/glm-4.5v|GLM-4.5V|65536||16384
openrouter|z-ai/glm-4.6|GLM-4.6|204800||131072
openrouter|z-ai/glm-4.6v|GLM-4.6V|131072||32768
openrouter|z-ai/glm-4.7|GLM-4.7|204800||131072
openrouter|z-ai/glm-4.7-flash|GLM-4.7-Flash|200000||117964
openrouter|z-ai/glm-5|GLM-5|204800||131072
openrouter|z-ai/glm-5-turbo|GLM-5-Turbo|202752||131072
openrouter|z-ai/glm-5.1|GLM-5.1|204800||182476
openrouter|z-ai/glm-5.2|GLM-5.2|1048576||943718
openrouter|z-ai/glm-5.3|GLM-5.3|1048576||943718
openrouter|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
openrouter|z-ai/glm-5.3-flashx|GLM 5.3 FlashX|1048576||131072
openrouter|z-ai/glm-5.3-flashx-legal|GLM 5.3 FlashX Legal|1048576||131072
openrouter|z-ai/glm-5.3-prime|GLM 5.3 Prime|1000000||131072
openrouter|z-ai/glm-5v-turbo|GLM-5V-Turbo|202752||131072
openrouter|~anthropic/claude-fable-latest|Claude Fable Latest|1000000||128000
openrouter|~anthropic/claude-haiku-latest|Claude Haiku Latest|1000000||128000
openrouter|~anthropic/claude-opus-latest|Claude Opus Latest|1000000||128000
openrouter|~anthropic/claude-sonnet-latest|Claude Sonnet Latest|1000000||128000
openrouter|~deepseek/deepseek-flash-latest|DeepSeek Flash Latest|1048576||943718
openrouter|~deepseek/deepseek-pro-latest|DeepSeek Pro Latest|1048576||393216
openrouter|~deepseek/deepseek-v4-flash-latest|DeepSeek V4 Flash Latest|1048576||943718
openrouter|~google/gemini-flash-latest|Gemini Flash Latest|1048576||943718
openrouter|~google/gemini-pro-latest|Gemini Pro Latest|1048576||943718
openrouter|~moonshotai/kimi-latest|Kimi Latest|1048576||943718
openrouter|~openai/gpt-astra-latest|GPT Astra Latest|1050000||128000
openrouter|~openai/gpt-luna-latest|GPT Luna Latest|1050000||128000
openrouter|~openai/gpt-mini-latest|GPT Mini Latest|400000||128000
openrouter|~openai/gpt-sol-latest|GPT Sol Latest|1050000||128000
openrouter|~openai/gpt-terra-latest|GPT Terra Latest|1050000||128000
openrouter|~unbiased/pareto-latest|Pareto Latest|1048576||131072
openrouter|~x-ai/grok-latest|Grok Latest|500000||450000
openrouter|~z-ai/glm-flash-latest|GLM Flash Latest|1048576||131072
openrouter|~z-ai/glm-latest|GLM Latest|1048576||943718
opper|claude-fable-5|Claude Fable 5|1000000||128000
opper|claude-fable-5-1|Claude Fable 5.1|1000000||128000
opper|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
opper|claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
opper|claude-opus-4-6|Claude Opus 4.6|1000000||128000
opper|claude-opus-4-7|Claude Opus 4.7|1000000||64000
opper|claude-opus-4-8|Claude Opus 4.8|1000000||128000
opper|claude-opus-5|Claude Opus 5|1000000||128000
opper|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
opper|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
opper|claude-sonnet-5|Claude Sonnet 5|1000000||64000
opper|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
opper|deepseek-v4-pro|DeepSeek V4 Pro|1000000||65536
opper|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
opper|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
opper|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
opper|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
opper|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
opper|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
opper|gemma-4-31b-it|Gemma 4 31B IT|256000||8192
opper|glm-5.2|GLM-5.2|1000000||131072
opper|glm-5.3|GLM-5.3|1000000||131072
opper|glm-5.3-flash|GLM-5.3-Flash|1000000||128000
opper|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
opper|gpt-5.4|GPT-5.4|1050000|922000|128000
opper|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
opper|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
opper|gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
opper|gpt-5.5|GPT-5.5|1050000|922000|128000
opper|gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
opper|gpt-5.6-luna|GPT-5.6 Luna|1000000|922000|128000
opper|gpt-5.6-sol|GPT-5.6 Sol|1000000|922000|128000
opper|gpt-5.6-terra|GPT-5.6 Terra|1000000|922000|128000
opper|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
opper|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
opper|gpt-oss-120b|GPT OSS 120B|128000||8192
opper|gpt-oss-20b|GPT OSS 20B|128000||8192
opper|grok-4.3|Grok 4.3|1000000||30000
opper|grok-4.5|Grok 4.5|500000||500000
opper|grok-4.6|Grok 4.6|500000||500000
opper|grok-build-0.1|Grok Build 0.1|256000||256000
opper|kimi-k3|Kimi K3|1048576||1048576
opper|minimax-m2.7|MiniMax-M2.7|196608||131072
opper|minimax-m3|MiniMax-M3|1000000||131072
opper|mistral-large-2512|Mistral Large 3|256000||8192
opper|mistral-small-2603|Mistral Small 4|256000||8192
opper|muse-spark-1.2|Muse Spark 1.2|1048576||131072
opper|muse-spark-1.3|Muse Spark 1.3|1048576||131072
opper|qwen3-coder-next|Qwen3 Coder Next|262144||65536
opper|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
opper|qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||131072
opper|qwen3.8-27b|Qwen3.8 27B|262144||32768
opper|qwen3.8-max|Qwen3.8 Max|983616||131072
opper|sonar|Sonar|128000||4096
opper|sonar-pro|Sonar Pro|200000||8000
opper|sonar-reasoning-pro|Sonar Reasoning Pro|128000||4096
orcarouter|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
orcarouter|anthropic/claude-haiku-4.5|Claude Haiku 4.5 (latest)|200000||64000
orcarouter|anthropic/claude-opus-4.5|Claude Opus 4.5 (latest)|200000||64000
orcarouter|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
orcarouter|anthropic/claude-opus-4.6-fast|Claude Opus 4.6 Fast|1000000||128000
orcarouter|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
orcarouter|anthropic/claude-opus-4.7-fast|Claude Opus 4.7 Fast|1000000||128000
orcarouter|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
orcarouter|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
orcarouter|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5 (latest)|1000000||64000
orcarouter|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||64000
orcarouter|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
orcarouter|deepseek/deepseek-chat|DeepSeek Chat|1000000||384000
orcarouter|deepseek/deepseek-reasoner|DeepSeek Reasoner|1000000||384000
orcarouter|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
orcarouter|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
orcarouter|deepseek/deepseek-v4-flash-free|DeepSeek V4 Flash (free)|1000000||384000
orcarouter|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1000000||384000
orcarouter|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
orcarouter|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
orcarouter|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
orcarouter|google/gemini-2.5-flash-lite|Gemini 2.5 Flash-Lite|1048576||65536
orcarouter|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
orcarouter|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
orcarouter|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
orcarouter|google/gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
orcarouter|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
orcarouter|google/gemini-3.1-pro-preview-customtools|Gemini 3.1 Pro Preview Custom Tools|1048576||65536
orcarouter|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
orcarouter|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
orcarouter|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
orcarouter|google/gemini-flash-latest|Gemini Flash Latest|1048576||65536
orcarouter|google/gemini-flash-lite-latest|Gemini Flash-Lite Latest|1048576||65536
orcarouter|google/gemini-robotics-er-1.6-preview|Gemini Robotics-ER 1.6 Preview|131072||65536
orcarouter|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||32768
orcarouter|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
orcarouter|grok/grok-4.3|Grok 4.3|1000000||30000
orcarouter|grok/grok-4.5|Grok 4.5|500000||500000
orcarouter|grok/grok-4.6|Grok 4.6|500000||500000
orcarouter|kimi/kimi-k2.5|Kimi K2.5|262144||32768
orcarouter|kimi/kimi-k2.6|Kimi K2.6|262144||32768
orcarouter|kimi/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
orcarouter|kimi/kimi-k3|Kimi K3|1048576||1048576
orcarouter|meta/muse-spark-1.1|Muse Spark 1.1|1048576||131072
orcarouter|meta/muse-spark-1.2|Muse Spark 1.2|1048576||131072
orcarouter|minimax/minimax-m2.5|MiniMax-M2.5|204800||131072
orcarouter|minimax/minimax-m2.5-highspeed|MiniMax-M2.5-highspeed|204800||131072
orcarouter|minimax/minimax-m2.7|MiniMax-M2.7|204800||131072
orcarouter|minimax/minimax-m2.7-highspeed|MiniMax-M2.7-highspeed|204800||131072
orcarouter|minimax/minimax-m3|MiniMax-M3|1048576||512000
orcarouter|openai/gpt-3.5-turbo|GPT-3.5-turbo|16385||4096
orcarouter|openai/gpt-4|GPT-4|8192||8192
orcarouter|openai/gpt-4-turbo|GPT-4 Turbo|128000||4096
orcarouter|openai/gpt-4.1|GPT-4.1|1047576||32768
orcarouter|openai/gpt-4.1-mini|GPT-4.1 mini|1047576||32768
orcarouter|openai/gpt-4.1-nano|GPT-4.1 nano|1047576||32768
orcarouter|openai/gpt-4o|GPT-4o|128000||16384
orcarouter|openai/gpt-4o-2024-05-13|GPT-4o (2024-05-13)|128000||4096
orcarouter|openai/gpt-4o-2024-08-06|GPT-4o (2024-08-06)|128000||16384
orcarouter|openai/gpt-4o-2024-11-20|GPT-4o (2024-11-20)|128000||16384
orcarouter|openai/gpt-4o-mini|GPT-4o mini|128000||16384
orcarouter|openai/gpt-5|GPT-5|400000|272000|128000
orcarouter|openai/gpt-5-chat-latest|GPT-5 Chat (latest)|400000|272000|100000
orcarouter|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
orcarouter|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
orcarouter|openai/gpt-5-pro|GPT-5 Pro|400000|272000|272000
orcarouter|openai/gpt-5.1|GPT-5.1|400000|272000|128000
orcarouter|openai/gpt-5.1-chat-latest|GPT-5.1 Chat|128000||16384
orcarouter|openai/gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
orcarouter|openai/gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
orcarouter|openai/gpt-5.2|GPT-5.2|400000|272000|128000
orcarouter|openai/gpt-5.2-chat-latest|GPT-5.2 Chat|128000||16384
orcarouter|openai/gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
orcarouter|openai/gpt-5.2-pro|GPT-5.2 Pro|400000|272000|128000
orcarouter|openai/gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
orcarouter|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
orcarouter|openai/gpt-5.4-fast|GPT-5.4 Fast|1050000|922000|128000
orcarouter|openai/gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
orcarouter|openai/gpt-5.4-mini-fast|GPT-5.4 mini Fast|400000|272000|128000
orcarouter|openai/gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
orcarouter|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
orcarouter|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
orcarouter|openai/gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
orcarouter|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|100000
orcarouter|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
orcarouter|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
orcarouter|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
orcarouter|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
orcarouter|orcarouter/auto|OrcaRouter Auto|128000||16384
orcarouter|orcarouter/free|OrcaRouter Free|65536||32768
orcarouter|orcarouter/fusion|OrcaRouter Fusion|1000000||128000
orcarouter|orcarouter/fusion-flash|OrcaRouter Fusion Flash|200000||128000
orcarouter|orcarouter/fusion-mini|OrcaRouter Fusion Mini|1000000||128000
orcarouter|qwen/qwen3-max|Qwen3 Max|262144||65536
orcarouter|qwen/qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|131072||32768
orcarouter|qwen/qwen3-vl-235b-a22b-thinking|Qwen3 VL 235B A22B Thinking|131072||40960
orcarouter|qwen/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||65536
orcarouter|qwen/qwen3.5-27b|Qwen3.5 27B|262144||65536
orcarouter|qwen/qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
orcarouter|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
orcarouter|qwen/qwen3.5-flash|Qwen3.5 Flash|1000000||65536
orcarouter|qwen/qwen3.5-plus|Qwen3.5 Plus|1000000||65536
orcarouter|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
orcarouter|qwen/qwen3.6-flash|Qwen3.6 Flash|1000000||65536
orcarouter|qwen/qwen3.6-plus|Qwen3.6 Plus|1000000||65536
orcarouter|qwen/qwen3.7-flash|Qwen3.7 Flash|1000000|991808|131072
orcarouter|qwen/qwen3.7-max|Qwen3.7 Max|1000000||131072
orcarouter|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
orcarouter|qwen/qwen3.8-27b|Qwen3.8 27B|262144||32768
orcarouter|qwen/qwen3.8-max|Qwen3.8 Max|1000000||131072
orcarouter|tencent/hy3|Hy3|256000|192000|128000
orcarouter|tencent/hy3-free|Hy3 (free)|256000|192000|128000
orcarouter|z-ai/glm-4.5|GLM-4.5|131072||98304
orcarouter|z-ai/glm-4.5-air|GLM-4.5-Air|131072||98304
orcarouter|z-ai/glm-4.6|GLM-4.6|204800||131072
orcarouter|z-ai/glm-4.7|GLM-4.7|204800||131072
orcarouter|z-ai/glm-5|GLM-5|204800||131072
orcarouter|z-ai/glm-5.1|GLM-5.1|200000||131072
orcarouter|z-ai/glm-5.2|GLM-5.2|1000000||131072
orcarouter|z-ai/glm-5.3|GLM-5.3|1000000||131072
orcarouter|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||128000
orcarouter|z-ai/glm-5.3-flash-free|GLM-5.3-Flash (free)|1000000||128000
outerlabs|claude-fable-5|Claude Fable 5|1000000||128000
outerlabs|claude-fable-5-1|Claude Fable 5.1|1000000||128000
outerlabs|claude-fable-5-2|Claude Fable 5.2|1000000||128000
outerlabs|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
outerlabs|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
outerlabs|claude-opus-5|Claude Opus 5|1000000||128000
outerlabs|claude-opus-5-5|Claude Opus 5.5|1000000||128000
outerlabs|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
outerlabs|claude-sonnet-5|Claude Sonnet 5|1000000||128000
outerlabs|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
outerlabs|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
outerlabs|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
outerlabs|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
outerlabs|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
outerlabs|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
outerlabs|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
outerlabs|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
outerlabs|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
ovhcloud|gpt-oss-120b||131072||131072
ovhcloud|gpt-oss-20b||131072||131072
ovhcloud|meta-llama-3_3-70b-instruct|Meta-Llama-3_3-70B-Instruct|131072||131072
ovhcloud|mistral-small-3.2-24b-instruct-2506|Mistral-Small-3.2-24B-Instruct-2506|131072||131072
ovhcloud|qwen2.5-vl-72b-instruct|Qwen2.5-VL-72B-Instruct|32768||32768
ovhcloud|qwen3.5-397b-a17b|Qwen3.5-397B-A17B|262144||262144
ovhcloud|qwen3.5-9b|Qwen3.5-9B|262144||262144
ovhcloud|qwen3.6-27b|Qwen3.6-27B|262144||262144
ovhcloud|qwen3.8-27b|Qwen3.8-27B|262144||262144
ovhcloud|qwen3guard-gen-0.6b|Qwen3Guard-Gen-0.6B|32768||16384
ovhcloud|qwen3guard-gen-8b|Qwen3Guard-Gen-8B|32768||16384
paraloncloud|qwen3.8-27b|Qwen3.8 27B|131072||32768
pareto|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||131072
pareto|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
pareto|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
pendra|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
pendra|glm-4.7-flash|GLM-4.7-Flash|200000||131072
pendra|gpt-oss:120b|GPT OSS 120B|131072||131072
pendra|llama3.3:70b|Llama-3.3-70B-Instruct|128000||4096
pendra|qwen3-coder:30b|Qwen3-Coder 30B-A3B Instruct|262144||65536
pendra|qwen3.6:27b|Qwen3.6 27B|262144||65536
perplexity|sonar|Sonar|128000||4096
perplexity|sonar-deep-research|Perplexity Sonar Deep Research|128000||32768
perplexity|sonar-pro|Sonar Pro|200000||8192
perplexity|sonar-reasoning-pro|Sonar Reasoning Pro|128000||4096
perplexity-agent|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
perplexity-agent|anthropic/claude-fable-5-1|Claude Fable 5.1|1000000||128000
perplexity-agent|anthropic/claude-haiku-4-5|Claude Haiku 4.5|200000||64000
perplexity-agent|anthropic/claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
perplexity-agent|anthropic/claude-opus-4-5|Claude Opus 4.5|200000||64000
perplexity-agent|anthropic/claude-opus-4-6|Claude Opus 4.6|200000||128000
perplexity-agent|anthropic/claude-opus-4-7|Claude Opus 4.7|1000000||128000
perplexity-agent|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
perplexity-agent|anthropic/claude-opus-5-5|Claude Opus 5.5|1000000||128000
perplexity-agent|anthropic/claude-sonnet-4-5|Claude Sonnet 4.5|200000||64000
perplexity-agent|anthropic/claude-sonnet-4-6|Claude Sonnet 4.6|200000||64000
perplexity-agent|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
perplexity-agent|anthropic/claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
perplexity-agent|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
perplexity-agent|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
perplexity-agent|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
perplexity-agent|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
perplexity-agent|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
perplexity-agent|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
perplexity-agent|google/gemini-4-argon|Gemini 4 Argon|1048576||65536
perplexity-agent|moonshot-ai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
perplexity-agent|moonshot-ai/kimi-k3|Kimi K3|1048576||1048576
perplexity-agent|nvidia/nemotron-3-super-120b-a12b|Nemotron 3 Super 120B|1000000||32000
perplexity-agent|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
perplexity-agent|openai/gpt-5.1|GPT-5.1|400000|272000|128000
perplexity-agent|openai/gpt-5.2|GPT-5.2|400000|272000|128000
perplexity-agent|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
perplexity-agent|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
perplexity-agent|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
perplexity-agent|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
perplexity-agent|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
perplexity-agent|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
perplexity-agent|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
perplexity-agent|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
perplexity-agent|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
perplexity-agent|perplexity/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
perplexity-agent|perplexity/glm-5.3|GLM-5.3|1000000||131072
perplexity-agent|perplexity/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
perplexity-agent|perplexity/kimi-k3|Kimi K3|1048576||1048576
perplexity-agent|perplexity/nemotron-3.5-super-120b-a12b|Nemotron 3.5 Super 120B A12B|1048576||131072
perplexity-agent|perplexity/sonar|Sonar|128000||8192
perplexity-agent|xai/grok-4-1-fast-non-reasoning|Grok 4.1 Fast (Non-Reasoning)|2000000||30000
perplexity-agent|xai/grok-4.5|Grok 4.5|500000||500000
perplexity-agent|xai/grok-4.6|Grok 4.6|500000||500000
perplexity-agent|xai/grok-4.7|Grok 4.7|500000||500000
phala|deepseek/deepseek-v3.2|DeepSeek V3.2|163840||64000
phala|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||393216
phala|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393216
phala|google/gemma-4-31b-it|Gemma 4 31B IT|262144||32768
phala|meta-llama/llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|131072||16384
phala|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
phala|moonshotai/kimi-k3|Kimi K3|1048576||1048576
phala|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
phala|qwen/qwen-2.5-7b-instruct|Qwen2.5 7B Instruct|32768||8192
phala|qwen/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct|128000||32768
phala|qwen/qwen3.5-27b|Qwen3.5 27B|262144||65536
phala|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
phala|qwen/qwen3.6-27b|Qwen3.6 27B|262144||65536
phala|qwen/qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
phala|qwen/qwen3.8-27b|Qwen3.8 27B|1000000||262144
phala|z-ai/glm-5.1|GLM-5.1|202752||128000
phala|z-ai/glm-5.2|GLM-5.2|1048576||131072
phala|z-ai/glm-5.3|GLM-5.3|1048576||131072
phala|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||131072
phase|gpt-oss-120b|GPT OSS 120B|131072||4096
phase|qwen3-coder-480b|Qwen3-Coder 480B-A35B Instruct|262144||65536
pioneer|claude-fable-5|Claude Fable 5|1000000||128000
pioneer|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
pioneer|claude-opus-5|Claude Opus 5|1000000||128000
pioneer|claude-opus-5-fast|Claude Opus 5|1000000||128000
pioneer|claude-sonnet-5|Claude Sonnet 5|1000000||128000
pioneer|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||131072
pioneer|fastino/GLiNER-2.5-Decide|GLiNER-2.5-Decide|8192||8192
pioneer|fastino/gliguard-LLMGuardrails-300M|GLiGuard LLM Guardrails 300M|8192||8192
pioneer|fastino/gliguard-PII-multi|GLiNER2-Guardrails-PII-Multi|8192||8192
pioneer|fastino/gliner2-base-v1|GLiNER2 Base|2048||2048
pioneer|fastino/gliner2-large-v1|GLiNER2 Large|8192||8192
pioneer|fastino/gliner2-multi-large-v1|GLiNER2 Multi Large|8192||8192
pioneer|fastino/gliner2-multi-v1|GLiNER2 Multi|8192||8192
pioneer|fastino/gliner2-privacy-filter-PII-multi|GLiNER2 Privacy Filter PII (Multi)|8192||8192
pioneer|fastino/gliner2.5-base-v1|GLiNER 2.5 Base|4096||4096
pioneer|fastino/gliner2.5-multi-v1|GLiNER 2.5 Multi|4096||4096
pioneer|gpt-5.5|GPT-5.5|1050000||128000
pioneer|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
pioneer|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
pioneer|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
pioneer|moonshotai/Kimi-K3|Kimi K3|1000000||1000000
pioneer|moonshotai/Kimi-K3-Fast|Kimi K3|1000000||1000000
pioneer|nvidia/NVIDIA-Nemotron-3.5-Lightning-30B-A3B-BF16|Nemotron 3.5 Lightning 30B A3B|65536||4096
pioneer|nvidia/NVIDIA-Nemotron-3.5-Super-VL-120B-A12B-NVFP4|Nemotron 3.5 Super VL 120B A12B|262144||4096
pioneer|zai-org/GLM-5.2|GLM-5.2|1040000||128000
poe|anthropic/claude-haiku-3|Claude-Haiku-3|189096||8192
poe|anthropic/claude-haiku-3.5|Claude-Haiku-3.5|189096||8192
poe|anthropic/claude-haiku-4.5|Claude-Haiku-4.5|192000||64000
poe|anthropic/claude-opus-4|Claude-Opus-4|192512||28672
poe|anthropic/claude-opus-4.1|Claude-Opus-4.1|196608||32000
poe|anthropic/claude-opus-4.5|Claude-Opus-4.5|196608||64000
poe|anthropic/claude-opus-4.6|Claude-Opus-4.6|983040||128000
poe|anthropic/claude-opus-4.7|Claude-Opus-4.7|1048576||128000
poe|anthropic/claude-opus-4.8|Claude-Opus-4.8|1048576||128000
poe|anthropic/claude-sonnet-3.5|Claude-Sonnet-3.5|189096||8192
poe|anthropic/claude-sonnet-3.5-june|Claude-Sonnet-3.5-June|189096||8192
poe|anthropic/claude-sonnet-3.7|Claude-Sonnet-3.7|196608||128000
poe|anthropic/claude-sonnet-4|Claude-Sonnet-4|983040||64000
poe|anthropic/claude-sonnet-4.5|Claude-Sonnet-4.5|983040||32768
poe|anthropic/claude-sonnet-4.6|Claude-Sonnet-4.6|983040||128000
poe|cerebras/gpt-oss-120b-cs|GPT-OSS-120B-CS|128000||
poe|cerebras/llama-3.1-8b-cs|Llama-3.1-8B-CS|128000||
poe|elevenlabs/elevenlabs-music|ElevenLabs-Music|2000||
poe|elevenlabs/elevenlabs-v2.5-turbo|ElevenLabs-v2.5-Turbo|128000||
poe|elevenlabs/elevenlabs-v3|ElevenLabs-v3|128000||
poe|empiriolabs/deepseek-v4-flash-el|DeepSeek-V4-Flash-EL|1000000|1000000|384000
poe|empiriolabs/deepseek-v4-pro-el|DeepSeek-V4-Pro-EL|1000000|1000000|384000
poe|fireworks-ai/kimi-k2.5-fw|Kimi-K2.5-FW|262144|245760|16384
poe|google/gemini-2.0-flash|Gemini-2.0-Flash|990000||8192
poe|google/gemini-2.0-flash-lite|Gemini-2.0-Flash-Lite|990000||8192
poe|google/gemini-2.5-flash|Gemini-2.5-Flash|1065535||65535
poe|google/gemini-2.5-flash-lite|Gemini-2.5-Flash-Lite|1024000||64000
poe|google/gemini-2.5-pro|Gemini-2.5-Pro|1065535||65535
poe|google/gemini-3-flash|Gemini-3-Flash|1048576||65536
poe|google/gemini-3.1-flash-lite|Gemini-3.1-Flash-Lite|1048576||65536
poe|google/gemini-3.1-pro|Gemini-3.1-Pro|1048576||65536
poe|google/gemini-3.5-flash|Gemini-3.5-Flash|1048576||65536
poe|google/gemini-3.5-flash-lite|Gemini-3.5-Flash-Lite|1048576||65536
poe|google/gemini-3.6-flash|Gemini-3.6-Flash|1048576||65536
poe|google/gemini-3.7-flash|Gemini-3.7-Flash|1048576||65536
poe|google/gemini-3.8-flash|Gemini-3.8-Flash|1048576||65536
poe|google/gemini-deep-research|gemini-deep-research|1048576||
poe|google/gemini-omni-1.1-flash|Gemini-Omni-1.1-Flash|131072||57920
poe|google/gemma-4-31b|Gemma-4-31B|262144||8192
poe|google/imagen-3|Imagen-3|480||
poe|google/imagen-3-fast|Imagen-3-Fast|480||
poe|google/imagen-4|Imagen-4|480||
poe|google/imagen-4-fast|Imagen-4-Fast|480||
poe|google/imagen-4-ultra|Imagen-4-Ultra|480||
poe|google/nano-banana|Nano-Banana|65536||
poe|google/nano-banana-pro|Nano-Banana-Pro|65536||
poe|google/veo-2|Veo-2|480||
poe|google/veo-3|Veo-3|480||
poe|google/veo-3-fast|Veo-3-Fast|480||
poe|google/veo-3.1|Veo-3.1|480||
poe|google/veo-3.1-fast|Veo-3.1-Fast|480||
poe|ideogramai/ideogram|Ideogram|150||
poe|ideogramai/ideogram-v2|Ideogram-v2|150||
poe|ideogramai/ideogram-v2a|Ideogram-v2a|150||
poe|ideogramai/ideogram-v2a-turbo|Ideogram-v2a-Turbo|150||
poe|lumalabs/ray2|Ray2|5000||
poe|novita/deepseek-v3.2|DeepSeek-V3.2|128000||
poe|novita/glm-4.6v|glm-4.6v|131000||32768
poe|novita/glm-4.7|glm-4.7|205000||131072
poe|novita/glm-4.7-flash|glm-4.7-flash|200000||65500
poe|novita/glm-4.7-n|glm-4.7-n|205000||131072
poe|novita/glm-5|GLM-5|205000||131072
poe|novita/kimi-k2-thinking|kimi-k2-thinking|256000||
poe|novita/kimi-k2.5|Kimi-K2.5|128000||128000
poe|novita/kimi-k2.6|Kimi-K2.6|262144|262144|262144
poe|novita/minimax-m2.1|minimax-m2.1|205000||131072
poe|openai/chatgpt-4o-latest|ChatGPT-4o-Latest|128000||8192
poe|openai/dall-e-3|DALL-E-3|800||
poe|openai/gpt-3.5-turbo|GPT-3.5-Turbo|16384||2048
poe|openai/gpt-3.5-turbo-instruct|GPT-3.5-Turbo-Instruct|3500||1024
poe|openai/gpt-3.5-turbo-raw|GPT-3.5-Turbo-Raw|4524||2048
poe|openai/gpt-4-turbo|GPT-4-Turbo|128000||4096
poe|openai/gpt-4.1|GPT-4.1|1047576||32768
poe|openai/gpt-4.1-mini|GPT-4.1-mini|1047576||32768
poe|openai/gpt-4.1-nano|GPT-4.1-nano|1047576||32768
poe|openai/gpt-4o|GPT-4o|128000||8192
poe|openai/gpt-4o-aug|GPT-4o-Aug|128000||8192
poe|openai/gpt-4o-mini|GPT-4o-mini|124096||4096
poe|openai/gpt-4o-mini-search|GPT-4o-mini-Search|128000||8192
poe|openai/gpt-4o-search|GPT-4o-Search|128000||8192
poe|openai/gpt-5|GPT-5|400000|272000|128000
poe|openai/gpt-5-chat|GPT-5-Chat|128000||16384
poe|openai/gpt-5-codex|GPT-5-Codex|400000|272000|128000
poe|openai/gpt-5-mini|GPT-5-mini|400000|272000|128000
poe|openai/gpt-5-nano|GPT-5-nano|400000|272000|128000
poe|openai/gpt-5-pro|GPT-5-Pro|400000|272000|128000
poe|openai/gpt-5.1|GPT-5.1|400000|272000|128000
poe|openai/gpt-5.1-codex|GPT-5.1-Codex|400000|272000|128000
poe|openai/gpt-5.1-codex-max|GPT-5.1-Codex-Max|400000|272000|128000
poe|openai/gpt-5.1-codex-mini|GPT-5.1-Codex-Mini|400000|272000|128000
poe|openai/gpt-5.1-instant|GPT-5.1-Instant|128000||16384
poe|openai/gpt-5.2|GPT-5.2|400000|272000|128000
poe|openai/gpt-5.2-codex|GPT-5.2-Codex|400000|272000|128000
poe|openai/gpt-5.2-instant|GPT-5.2-Instant|128000||16384
poe|openai/gpt-5.2-pro|GPT-5.2-Pro|400000|272000|128000
poe|openai/gpt-5.3-codex|GPT-5.3-Codex|400000|272000|128000
poe|openai/gpt-5.3-codex-spark|GPT-5.3-Codex-Spark|128000|100000|16384
poe|openai/gpt-5.3-instant|GPT-5.3-Instant|128000|111616|16384
poe|openai/gpt-5.4|GPT-5.4|1050000|922000|128000
poe|openai/gpt-5.4-mini|GPT-5.4-Mini|400000|272000|128000
poe|openai/gpt-5.4-nano|GPT-5.4-Nano|400000|272000|128000
poe|openai/gpt-5.4-pro|GPT-5.4-Pro|1050000|922000|128000
poe|openai/gpt-5.5|GPT-5.5|400000||128000
poe|openai/gpt-5.5-pro|GPT-5.5-Pro|400000||128000
poe|openai/gpt-image-1|GPT-Image-1|128000||
poe|openai/gpt-image-1.5|gpt-image-1.5|128000||
poe|openai/o1|o1|200000||100000
poe|openai/o1-pro|o1-pro|200000||100000
poe|openai/o3|o3|200000||100000
poe|openai/o3-deep-research|o3-deep-research|200000||100000
poe|openai/o3-mini|o3-mini|200000||100000
poe|openai/o3-mini-high|o3-mini-high|200000||100000
poe|openai/o3-pro|o3-pro|200000||100000
poe|openai/o4-mini|o4-mini|200000||100000
poe|openai/o4-mini-deep-research|o4-mini-deep-research|200000||100000
poe|runwayml/runway|Runway|256||
poe|runwayml/runway-gen-4-turbo|Runway-Gen-4-Turbo|256||
poe|stabilityai/stablediffusionxl|StableDiffusionXL|200||
poe|topazlabs-co/topazlabs|TopazLabs|204||
poe|trytako/tako|Tako|2048||
poe|xai/grok-3|Grok 3|131072||8192
poe|xai/grok-3-mini|Grok 3 Mini|131072||8192
poe|xai/grok-4|Grok-4|256000||128000
poe|xai/grok-4-fast-non-reasoning|Grok-4-Fast-Non-Reasoning|2000000||128000
poe|xai/grok-4-fast-reasoning|Grok-4-Fast-Reasoning|2000000||128000
poe|xai/grok-4.1-fast-non-reasoning|Grok-4.1-Fast-Non-Reasoning|2000000||30000
poe|xai/grok-4.1-fast-reasoning|Grok-4.1-Fast-Reasoning|2000000||30000
poe|xai/grok-4.20-multi-agent|Grok-4.20-Multi-Agent|128000||
poe|xai/grok-code-fast-1|Grok Code Fast 1|256000||128000
poolside|poolside/laguna-m.1|Laguna M.1|262144||32768
poolside|poolside/laguna-s-2.1|Laguna S 2.1|1048576||32768
poolside|poolside/laguna-xs-2.1|Laguna XS 2.1|262144||32768
powerspring|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
powerspring|gemma-4-26b-a4b|Gemma 4 26B A4B IT|262000||81920
powerspring|gemma-4-31b|Gemma 4 31B IT|262000||262000
powerspring|glm-5.3-flash|GLM-5.3-Flash|1048576||1048576
powerspring|gpt-oss-120b|GPT OSS 120B|131000||131000
powerspring|gpt-oss-20b|GPT OSS 20B|131000||131000
powerspring|qwen3.8-27b|Qwen3.8 27B|1000000||500000
prime|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
prime|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
prime|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000||128000
prime|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
prime|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
prime|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
prime|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
prime|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
prime|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
prime|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
prime|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
prime|deepseek/deepseek-v4-flash|DeepSeek V4 Flash 0423|1048576||393216
prime|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||65536
prime|deepseek/deepseek-v4-pro|DeepSeek V4 Pro 0423|1048576||393216
prime|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||131072
prime|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
prime|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
prime|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
prime|google/gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
prime|google/gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
prime|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
prime|google/gemini-4-argon|Gemini 4 Argon|1048576||943718
prime|google/gemini-4-carbon|Gemini 4 Carbon|1048576||943718
prime|google/gemma-3-27b-it|Gemma 3 27B|131072||117964
prime|meta-llama/llama-3.3-70b-instruct|Llama 3.3 70B Instruct|131072||115200
prime|meta/muse-spark-open|Muse Spark Open|1048576||943718
prime|mistralai/mistral-large-2512|Mistral Large 3 2512|262144||209715
prime|mistralai/mistral-nemo|Mistral Nemo|131072||16384
prime|mistralai/mistral-small-2603|Mistral Small 4|262144||209715
prime|mistralai/mixtral-8x22b-instruct|Mixtral 8x22B Instruct|65536||52428
prime|moonshotai/kimi-k2-0905|Kimi K2 0905|262144||98304
prime|moonshotai/kimi-k3|Kimi K3|1048576||943718
prime|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||943718
prime|openai/gpt-4.1|GPT-4.1|1047576||32768
prime|openai/gpt-4.1-mini|GPT-4.1 Mini|1047576||32768
prime|openai/gpt-4.1-nano|GPT-4.1 Nano|1047576||942818
prime|openai/gpt-4o|GPT-4o|128000||16384
prime|openai/gpt-4o-mini|GPT-4o-mini|128000||16384
prime|openai/gpt-5|GPT-5|400000||128000
prime|openai/gpt-5-mini|GPT-5 Mini|400000||128000
prime|openai/gpt-5-nano|GPT-5 Nano|400000||128000
prime|openai/gpt-5.1|GPT-5.1|400000||128000
prime|openai/gpt-5.2|GPT-5.2|400000||128000
prime|openai/gpt-5.3-codex|GPT-5.3-Codex|400000||128000
prime|openai/gpt-5.4|GPT-5.4|1050000||128000
prime|openai/gpt-5.4-mini|GPT-5.4 Mini|400000||128000
prime|openai/gpt-5.4-nano|GPT-5.4 Nano|400000||128000
prime|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000||128000
prime|openai/gpt-5.5|GPT-5.5|1050000||128000
prime|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000||128000
prime|openai/gpt-5.6-luna-pro|GPT-5.6 Luna Pro|1050000||128000
prime|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000||128000
prime|openai/gpt-5.6-sol-pro|GPT-5.6 Sol Pro|1050000||128000
prime|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000||128000
prime|openai/gpt-5.6-terra-pro|GPT-5.6 Terra Pro|1050000||128000
prime|openai/gpt-6-astra|GPT-6 Astra|1050000||128000
prime|openai/gpt-6-luna|GPT-6 Luna|1050000||128000
prime|openai/gpt-6-sol|GPT-6 Sol|1050000||128000
prime|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000||128000
prime|openai/gpt-oss-120b|gpt-oss-120b|131072||65536
prime|openai/gpt-oss-20b|gpt-oss-20b|131072||131072
prime|qwen/qwen3-30b-a3b-instruct-2507|Qwen3 30B A3B Instruct 2507|262144||235929
prime|qwen/qwen3-coder-next|Qwen3 Coder Next|262144||235929
prime|qwen/qwen3-vl-235b-a22b-instruct|Qwen3 VL 235B A22B Instruct|262144||32768
prime|qwen/qwen3-vl-30b-a3b-instruct|Qwen3 VL 30B A3B Instruct|262144||16384
prime|qwen/qwen3.8-27b|Qwen3.8 27B|262144||65536
prime|thinkingmachines/inkling-2-small|Inkling 2 Small|1048576||1048576
prime|x-ai/grok-4.6|Grok 4.6|500000||450000
prime|x-ai/grok-4.7|Grok 4.7|500000||450000
prime|z-ai/glm-5.2|GLM 5.2|1048576||943718
privatemode-ai|deepseek-ocr-2|DeepSeek OCR 2|8192||8192
privatemode-ai|glm-5.3|GLM-5.3|1000000||131072
privatemode-ai|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
privatemode-ai|glm-flash-latest|GLM Flash (latest)|1000000||131072
privatemode-ai|glm-latest|GLM (latest)|1000000||131072
privatemode-ai|gpt-oss-120b||128000||128000
privatemode-ai|kimi-k2.6|Kimi K2.6|256000||256000
privatemode-ai|kimi-latest|Kimi (latest)|256000||256000
privatemode-ai|qwen3-embedding-4b|Qwen3-Embedding 4B|32000||2560
privatemode-ai|voxtral-mini-3b|Voxtral Mini 3B|32000||32000
privatemode-ai|whisper-large-v3|Whisper large-v3|448||448
proxystacks|deepseek-v4.1-flash|DeepSeek V4.1 Flash 1017|1048576||393216
proxystacks|glm-5.3|GLM-5.3|1000000||131072
proxystacks|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
proxystacks|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
qihang-ai|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
qihang-ai|claude-opus-4-5-20251101|Claude Opus 4.5|200000||32000
qihang-ai|claude-sonnet-4-5-20250929|Claude Sonnet 4.5|200000||64000
qihang-ai|gemini-2.5-flash|Gemini 2.5 Flash|1048576||65536
qihang-ai|gemini-3-flash-preview|Gemini 3 Flash Preview|1048576||65536
qihang-ai|gemini-3-pro-preview|Gemini 3 Pro Preview|1000000||65000
qihang-ai|gpt-5-mini|GPT-5-Mini|200000||64000
qihang-ai|gpt-5.2|GPT-5.2|400000|272000|128000
qihang-ai|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
qiniu-ai|MiniMax-M1|MiniMax M1|1000000||80000
qiniu-ai|claude-3.5-haiku|Claude 3.5 Haiku|200000||8192
qiniu-ai|claude-3.5-sonnet|Claude 3.5 Sonnet|200000||8192
qiniu-ai|claude-3.7-sonnet|Claude 3.7 Sonnet|200000||128000
qiniu-ai|claude-4.0-opus|Claude 4.0 Opus|200000||32000
qiniu-ai|claude-4.0-sonnet|Claude 4.0 Sonnet|200000||64000
qiniu-ai|claude-4.1-opus|Claude 4.1 Opus|200000||32000
qiniu-ai|claude-4.5-haiku|Claude 4.5 Haiku|200000||64000
qiniu-ai|claude-4.5-opus|Claude 4.5 Opus|200000||200000
qiniu-ai|claude-4.5-sonnet|Claude 4.5 Sonnet|200000||64000
qiniu-ai|deepseek-r1|DeepSeek-R1|128000||32000
qiniu-ai|deepseek-r1-0528|DeepSeek-R1-0528|128000||32000
qiniu-ai|deepseek-v3|DeepSeek-V3|128000||16000
qiniu-ai|deepseek-v3.1|DeepSeek-V3.1|128000||32000
qiniu-ai|deepseek/deepseek-math-v2|Deepseek/Deepseek-Math-V2|160000||160000
qiniu-ai|deepseek/deepseek-v3.1-terminus|DeepSeek/DeepSeek-V3.1-Terminus|128000||32000
qiniu-ai|deepseek/deepseek-v3.1-terminus-thinking|DeepSeek/DeepSeek-V3.1-Terminus-Thinking|128000||32000
qiniu-ai|deepseek/deepseek-v3.2-251201|Deepseek/DeepSeek-V3.2|128000||32000
qiniu-ai|deepseek/deepseek-v3.2-exp|DeepSeek/DeepSeek-V3.2-Exp|128000||32000
qiniu-ai|deepseek/deepseek-v3.2-exp-thinking|DeepSeek/DeepSeek-V3.2-Exp-Thinking|128000||32000
qiniu-ai|doubao-1.5-pro-32k|Doubao 1.5 Pro 32k|128000||12000
qiniu-ai|doubao-1.5-thinking-pro|Doubao 1.5 Thinking Pro|128000||16000
qiniu-ai|doubao-1.5-vision-pro|Doubao 1.5 Vision Pro|128000||16000
qiniu-ai|doubao-seed-1.6|Doubao-Seed 1.6|256000||32000
qiniu-ai|doubao-seed-1.6-flash|Doubao-Seed 1.6 Flash|256000||32000
qiniu-ai|doubao-seed-1.6-thinking|Doubao-Seed 1.6 Thinking|256000||32000
qiniu-ai|doubao-seed-2.0-code|Doubao Seed 2.0 Code|256000||128000
qiniu-ai|doubao-seed-2.0-lite|Doubao Seed 2.0 Lite|256000||32000
qiniu-ai|doubao-seed-2.0-mini|Doubao Seed 2.0 Mini|256000||32000
qiniu-ai|doubao-seed-2.0-pro|Doubao Seed 2.0 Pro|256000||128000
qiniu-ai|gemini-2.0-flash|Gemini 2.0 Flash|1048576||8192
qiniu-ai|gemini-2.0-flash-lite|Gemini 2.0 Flash Lite|1048576||8192
qiniu-ai|gemini-2.5-flash|Gemini 2.5 Flash|1048576||64000
qiniu-ai|gemini-2.5-flash-image|Gemini 2.5 Flash Image|32768||8192
qiniu-ai|gemini-2.5-flash-lite|Gemini 2.5 Flash Lite|1048576||64000
qiniu-ai|gemini-2.5-pro|Gemini 2.5 Pro|1048576||65536
qiniu-ai|gemini-3.0-flash-preview|Gemini 3.0 Flash Preview|1000000||64000
qiniu-ai|gemini-3.0-pro-image-preview|Gemini 3.0 Pro Image Preview|32768||8192
qiniu-ai|gemini-3.0-pro-preview|Gemini 3.0 Pro Preview|1000000||64000
qiniu-ai|glm-4.5|GLM 4.5|131072||98304
qiniu-ai|glm-4.5-air|GLM 4.5 Air|131000||4096
qiniu-ai|gpt-oss-20b||128000||4096
qiniu-ai|kimi-k2|Kimi K2|128000||128000
qiniu-ai|kling-v2-6|Kling-V2 6|99999999||99999999
qiniu-ai|meituan/longcat-flash-chat|Meituan/Longcat-Flash-Chat|131072||131072
qiniu-ai|meituan/longcat-flash-lite|Meituan/Longcat-Flash-Lite|256000||256000
qiniu-ai|mimo-v2-flash|Mimo-V2-Flash|256000||256000
qiniu-ai|minimax/minimax-m2|Minimax/Minimax-M2|200000||128000
qiniu-ai|minimax/minimax-m2.1|Minimax/Minimax-M2.1|204800||128000
qiniu-ai|minimax/minimax-m2.5|Minimax/Minimax-M2.5|204800||128000
qiniu-ai|minimax/minimax-m2.5-highspeed|Minimax/Minimax-M2.5 Highspeed|204800||128000
qiniu-ai|moonshotai/kimi-k2-0905|Kimi K2 0905|256000||100000
qiniu-ai|moonshotai/kimi-k2-thinking|Kimi K2 Thinking|256000||100000
qiniu-ai|moonshotai/kimi-k2.5|Moonshotai/Kimi-K2.5|256000||256000
qiniu-ai|openai/gpt-5|OpenAI/GPT-5|400000|272000|128000
qiniu-ai|openai/gpt-5.2|OpenAI/GPT-5.2|400000|272000|128000
qiniu-ai|qwen-max-2025-01-25|Qwen2.5-Max-2025-01-25|128000||4096
qiniu-ai|qwen-turbo|Qwen-Turbo|1000000||4096
qiniu-ai|qwen-vl-max-2025-01-25|Qwen VL-MAX-2025-01-25|128000||4096
qiniu-ai|qwen2.5-vl-72b-instruct|Qwen 2.5 VL 72B Instruct|128000||8192
qiniu-ai|qwen3-235b-a22b|Qwen 3 235B A22B|128000||32000
qiniu-ai|qwen3-235b-a22b-instruct-2507|Qwen3 235b A22B Instruct 2507|262144||64000
qiniu-ai|qwen3-235b-a22b-thinking-2507|Qwen3 235B A22B Thinking 2507|262144||4096
qiniu-ai|qwen3-30b-a3b|Qwen3 30B A3B|40000||4096
qiniu-ai|qwen3-30b-a3b-instruct-2507|Qwen3 30b A3b Instruct 2507|128000||32000
qiniu-ai|qwen3-30b-a3b-thinking-2507|Qwen3 30b A3b Thinking 2507|126000||32000
qiniu-ai|qwen3-32b|Qwen3 32B|40000||4096
qiniu-ai|qwen3-coder-480b-a35b-instruct|Qwen3 Coder 480B A35B Instruct|262000||4096
qiniu-ai|qwen3-max|Qwen3 Max|262144||65536
qiniu-ai|qwen3-max-preview|Qwen3 Max Preview|256000||64000
qiniu-ai|qwen3-next-80b-a3b-instruct|Qwen3 Next 80B A3B Instruct|131072||32768
qiniu-ai|qwen3-next-80b-a3b-thinking|Qwen3 Next 80B A3B Thinking|131072||32768
qiniu-ai|qwen3-vl-30b-a3b-thinking|Qwen3-Vl 30b A3b Thinking|128000||32000
qiniu-ai|qwen3.5-397b-a17b|Qwen3.5 397B A17B|256000||64000
qiniu-ai|stepfun-ai/gelab-zero-4b-preview|Stepfun-Ai/Gelab Zero 4b Preview|8192||4096
qiniu-ai|stepfun/step-3.5-flash|Stepfun/Step-3.5 Flash|64000||4096
qiniu-ai|x-ai/grok-4-fast|x-AI/Grok-4-Fast|2000000||2000000
qiniu-ai|x-ai/grok-4-fast-non-reasoning|X-Ai/Grok-4-Fast-Non-Reasoning|2000000||2000000
qiniu-ai|x-ai/grok-4-fast-reasoning|X-Ai/Grok-4-Fast-Reasoning|2000000||2000000
qiniu-ai|x-ai/grok-4.1-fast|x-AI/Grok-4.1-Fast|2000000||2000000
qiniu-ai|x-ai/grok-4.1-fast-non-reasoning|X-Ai/Grok 4.1 Fast Non Reasoning|2000000||2000000
qiniu-ai|x-ai/grok-4.1-fast-reasoning|X-Ai/Grok 4.1 Fast Reasoning|20000000||2000000
qiniu-ai|x-ai/grok-code-fast-1|x-AI/Grok-Code-Fast 1|256000||10000
qiniu-ai|z-ai/autoglm-phone-9b|Z-Ai/Autoglm Phone 9b|12800||4096
qiniu-ai|z-ai/glm-4.6|Z-AI/GLM 4.6|200000||200000
qiniu-ai|z-ai/glm-4.7|Z-Ai/GLM 4.7|200000||200000
qiniu-ai|z-ai/glm-5|Z-Ai/GLM 5|200000||128000
qvac|gemma4-31b|Gemma 4 31B IT|262144||32768
qvac|gpt-oss-120b|GPT OSS 120B|131072||131072
qvac|gpt-oss-20b|GPT OSS 20B|131072||131072
qvac|qwen3.5-0.8b|Qwen3.5 0.8B|32768||8192
qvac|qwen3.5-2b|Qwen3.5 2B|32768||8192
qvac|qwen3.5-4b|Qwen3.5 4B|32768||8192
qvac|qwen3.5-9b|Qwen3.5 9B|32768||8192
qvac|qwen3.6-27b|Qwen3.6 27B|262144||65536
qvac|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||65536
rayline|arc-sage-1.0|ARC Sage|1000000||128000
rayline|arc-swift-1.0|ARC Swift|1000000||128000
reflection|Beam-1.0-501B-A23B|Beam 1.0 501B A23B|1048576||131072
refuseless|deepseek-v4.1-flash-abliterated|DeepSeek V4.1 Flash 1017 Abliterated|1048576||131072
refuseless|deepseek-v4.1-flash-abliterated-free|DeepSeek V4.1 Flash 1017 Abliterated Free|524288||131072
refuseless|deepseek-v4.1-flash-fast|DeepSeek V4.1 Flash 1017|1048576||262144
refuseless|glm-5.3-abliterated|GLM 5.3 Abliterated|1048576||131072
refuseless|glm-5.3-flash-abliterated|GLM 5.3 Flash Abliterated|1048576||131072
refuseless|minimax-m3.1-flash|MiniMax M3.1 Flash|1048576||512000
regolo-ai|apertus-70b|Apertus 70B|30000||30000
regolo-ai|brick-complexity-pro|Brick Complexity Pro|100000||15000
regolo-ai|brick-v1-beta|Brick v1 Beta|100000||15000
regolo-ai|deepseek-ocr-2|DeepSeek OCR 2|4000||4000
regolo-ai|faster-whisper-large-v3|Faster Whisper Large v3|448||448
regolo-ai|gemma4-31b|Gemma 4 31B IT|100000||100000
regolo-ai|glm5.2|GLM-5.2|96000||96000
regolo-ai|gpt-oss-120b|GPT-OSS-120B|128000||16384
regolo-ai|gpt-oss-20b|GPT-OSS-20B|128000||16384
regolo-ai|llama-3.3-70b-instruct|Llama 3.3 70B Instruct|128000||16384
regolo-ai|mistral-small-4-119b|Mistral Small 4 119B|256000||16384
regolo-ai|qwen-image|Qwen-Image|8192||4096
regolo-ai|qwen3-coder-next|Qwen3-Coder-Next|262144||16384
regolo-ai|qwen3-embedding-8b|Qwen3-Embedding-8B|32768||8192
regolo-ai|qwen3-reranker-4b|Qwen3-Reranker-4B|32768||8192
regolo-ai|qwen3.5-122b|Qwen3.5-122B|262144||16384
regolo-ai|qwen3.5-9b|Qwen3.5-9B|262144||8192
regolo-ai|qwen3.8-27b|Qwen3.8 27B|120000||120000
requesty|claude-fable-5|Claude Fable 5|1000000||128000
requesty|claude-fable-5.1|Claude Fable 5.1|1000000||128000
requesty|claude-fable-5.1@eu|Claude Fable 5.1 (EU)|1000000||128000
requesty|claude-fable-5@eu|Claude Fable 5 (EU)|1000000||128000
requesty|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
requesty|claude-haiku-4-5@eu|Claude Haiku 4.5 (latest) (EU)|200000||64000
requesty|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
requesty|claude-haiku-5-5@eu|Claude Haiku 5.5 (EU)|1000000||128000
requesty|claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
requesty|claude-opus-4-5@eu|Claude Opus 4.5 (latest) (EU)|200000||64000
requesty|claude-opus-4-6|Claude Opus 4.6|1000000||128000
requesty|claude-opus-4-6@eu|Claude Opus 4.6 (EU)|1000000||128000
requesty|claude-opus-4-7|Claude Opus 4.7|1000000||128000
requesty|claude-opus-4-7@eu|Claude Opus 4.7 (EU)|1000000||128000
requesty|claude-opus-4-8|Claude Opus 4.8|1000000||128000
requesty|claude-opus-4-8@eu|Claude Opus 4.8 (EU)|1000000||128000
requesty|claude-opus-5|Claude Opus 5|1000000||128000
requesty|claude-opus-5-5|Claude Opus 5.5|1000000||128000
requesty|claude-opus-5-5@eu|Claude Opus 5.5 (EU)|1000000||128000
requesty|claude-opus-5@eu|Claude Opus 5 (EU)|1000000||128000
requesty|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|1000000||64000
requesty|claude-sonnet-4-5@eu|Claude Sonnet 4.5 (latest) (EU)|1000000||64000
requesty|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
requesty|claude-sonnet-4-6@eu|Claude Sonnet 4.6 (EU)|1000000||64000
requesty|claude-sonnet-5|Claude Sonnet 5|1000000||128000
requesty|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
requesty|claude-sonnet-5-5@eu|Claude Sonnet 5.5 (EU)|1000000||128000
requesty|claude-sonnet-5@eu|Claude Sonnet 5 (EU)|1000000||128000
requesty|deepseek-v4-flash|DeepSeek V4 Flash|1048576||131072
requesty|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||131072
requesty|deepseek-v4-flash-0731@eu|DeepSeek V4 Flash 0731 (EU)|1048576||131072
requesty|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
requesty|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
requesty|deepseek-v4-pro-0813@eu|DeepSeek V4 Pro 0813 (EU)|1048576||65536
requesty|deepseek-v4-pro@eu|DeepSeek V4 Pro (EU)|1048576||1048576
requesty|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393216
requesty|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393216
requesty|deepseek-v4.1-flash-1017@eu|DeepSeek V4.1 Flash 1017 (EU)|1048576||393216
requesty|deepseek-v4.1-flash@eu|DeepSeek V4.1 Flash (EU)|1048576||393216
requesty|devstral-latest||256000||256000
requesty|devstral-latest@eu||256000||256000
requesty|fugu-ultra|Fugu Ultra|1048576||131072
requesty|gemini-2.5-flash-lite@eu|Gemini 2.5 Flash-Lite (EU)|1048576||65535
requesty|gemini-2.5-flash@eu|Gemini 2.5 Flash (EU)|1048576||65535
requesty|gemini-2.5-pro@eu|Gemini 2.5 Pro (EU)|1048576||65535
requesty|gemini-3-pro-image|Nano Banana Pro|1048576||32768
requesty|gemini-3.1-flash-image|Nano Banana 2|131072||32768
requesty|gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65535
requesty|gemini-3.1-flash-lite@eu|Gemini 3.1 Flash Lite (EU)|1048576||65535
requesty|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65535
requesty|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65535
requesty|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65535
requesty|gemini-3.5-flash-lite@eu|Gemini 3.5 Flash Lite (EU)|1048576||65535
requesty|gemini-3.5-flash@eu|Gemini 3.5 Flash (EU)|1048576||65535
requesty|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65535
requesty|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65535
requesty|gemini-3.7-flash@eu|Gemini 3.7 Flash (EU)|1048576||65535
requesty|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65535
requesty|gemini-3.8-flash@eu|Gemini 3.8 Flash (EU)|1048576||65535
requesty|gemini-4-argon|Gemini 4 Argon|1048576||65536
requesty|gemini-4-argon@eu|Gemini 4 Argon (EU)|1048576||65536
requesty|gemini-4-carbon|Gemini 4 Carbon|1048576||65536
requesty|gemini-4-carbon@eu|Gemini 4 Carbon (EU)|1048576||65536
requesty|gemini-4-hydrogen|Gemini 4 Hydrogen|1048576||65536
requesty|gemini-4-hydrogen@eu|Gemini 4 Hydrogen (EU)|1048576||65536
requesty|gemini-4-hydrogen@us|Gemini 4 Hydrogen (US)|1048576||65536
requesty|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||32768
requesty|gemma-4-31b-it|Gemma 4 31B IT|262144||8192
requesty|glm-5.1|GLM-5.1|200000||128000
requesty|glm-5.2|GLM-5.2|1048576||131072
requesty|glm-5.2@eu|GLM-5.2 (EU)|1048576||131072
requesty|glm-5.3|GLM-5.3|1048576||1048576
requesty|glm-5.3-flash|GLM-5.3-Flash|1000000||262144
requesty|glm-5.3-flash@eu|GLM-5.3-Flash (EU)|1000000||262144
requesty|glm-5.3@eu|GLM-5.3 (EU)|1048576||1048576
requesty|gpt-4.1-mini@eu|GPT-4.1 mini (EU)|1047576||32768
requesty|gpt-4.1-nano@eu|GPT-4.1 nano (EU)|1047576||32768
requesty|gpt-4.1@eu|GPT-4.1 (EU)|1047576||32768
requesty|gpt-4o-mini@eu|GPT-4o mini (EU)|128000||16000
requesty|gpt-5-mini@eu|GPT-5 Mini (EU)|200000||100000
requesty|gpt-5-nano@eu|GPT-5 Nano (EU)|200000||100000
requesty|gpt-5.1@eu|GPT-5.1 (EU)|400000|272000|128000
requesty|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
requesty|gpt-5.4|GPT-5.4|1050000|922000|128000
requesty|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
requesty|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
requesty|gpt-5.4-pro|GPT-5.4 Pro|1050000|922000|128000
requesty|gpt-5.4@eu|GPT-5.4 (EU)|1050000|922000|128000
requesty|gpt-5.5|GPT-5.5|1050000|922000|128000
requesty|gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
requesty|gpt-5.5@eu|GPT-5.5 (EU)|1050000|922000|128000
requesty|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
requesty|gpt-5.6-luna@eu|GPT-5.6 Luna (EU)|1050000|922000|128000
requesty|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
requesty|gpt-5.6-sol@eu|GPT-5.6 Sol (EU)|1050000|922000|128000
requesty|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
requesty|gpt-5.6-terra@eu|GPT-5.6 Terra (EU)|1050000|922000|128000
requesty|gpt-5@eu|GPT-5 (EU)|400000|272000|128000
requesty|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
requesty|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
requesty|gpt-6-luna@eu|GPT-6 Luna (EU)|1050000|922000|128000
requesty|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
requesty|gpt-6-sol@eu|GPT-6 Sol (EU)|1050000|922000|128000
requesty|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
requesty|gpt-6.1-sol@eu|GPT-6.1 Sol (EU)|1050000|922000|128000
requesty|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
requesty|gpt-6.1-terra@eu|GPT-6.1 Terra (EU)|1050000|922000|128000
requesty|grok-4.2-beta|Grok 4.20 (Reasoning)|2000000||30000
requesty|grok-4.3|Grok 4.3|1000000||30000
requesty|grok-4.5|Grok 4.5|500000||500000
requesty|grok-4.6|Grok 4.6|500000||500000
requesty|grok-4.7|Grok 4.7|500000||500000
requesty|grok-build-0.1|Grok Build 0.1|256000||256000
requesty|hy3|Hy3|262144||262144
requesty|inkling|Inkling|65536||32768
requesty|inkling-256k|Inkling 256K|262144||32768
requesty|kimi-k2.5@eu|Kimi K2.5 (EU)|128000||16000
requesty|kimi-k2.6|Kimi K2.6|262144||262144
requesty|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
requesty|kimi-k2.7-code@eu|Kimi K2.7 Code (EU)|262144||262144
requesty|kimi-k3|Kimi K3|1048576||262144
requesty|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
requesty|kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
requesty|kimi-k3.1-pro@eu|Kimi K3.1 Pro (EU)|1048576||262144
requesty|kimi-k3@eu|Kimi K3 (EU)|1048576||262144
requesty|leanstral-1-5||262144||32768
requesty|leanstral-1-5@eu||262144||32768
requesty|mimo-v2.5|MiMo-V2.5|262144||131072
requesty|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
requesty|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
requesty|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
requesty|minimax-m2.7|MiniMax-M2.7|200000||128000
requesty|minimax-m2.7-highspeed|MiniMax-M2.7-highspeed|200000||128000
requesty|minimax-m3|MiniMax-M3|1000000||128000
requesty|minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||128000
requesty|minimax-m3.1-flash@eu|MiniMax-M3.1-Flash (EU)|1048576||1048576
requesty|minimax-m3@eu|MiniMax-M3 (EU)|1048576||1048576
requesty|mistral-large-4|Mistral Large 4|524288||262144
requesty|mistral-large-4@eu|Mistral Large 4 (EU)|524288||262144
requesty|mistral-medium-3-5|Mistral Medium 3.5|262144||209715
requesty|mistral-medium-3-5@eu|Mistral Medium 3.5 (EU)|262144||209715
requesty|mistral-medium-latest|Mistral Medium (latest)|131072||131072
requesty|mistral-medium-latest@eu|Mistral Medium (latest) (EU)|131072||131072
requesty|mistral-small-2603|Mistral Small 4|256000||256000
requesty|mistral-small-2603@eu|Mistral Small 4 (EU)|256000||256000
requesty|muse-glimmer-30b|Muse Glimmer 30B|131072||20480
requesty|muse-spark-1.3|Muse Spark 1.3|1048576||943718
requesty|muse-spark-open|Muse Spark Open|1048576||131072
requesty|muse-wonder-1.0|Muse Wonder|1048576||943718
requesty|nemotron-3-nano-omni-30b-a3b-reasoning|Nemotron 3 Nano Omni 30B A3B Reasoning|131072||20480
requesty|nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|1048576||65536
requesty|nemotron-3-ultra-nvfp4||262144||262144
requesty|nemotron-3.5-lightning-30b-a3b|Nemotron 3.5 Lightning 30B A3B|1048576||65536
requesty|nemotron-lightning-3.5-30b-a3b||262144||262144
requesty|nvidia-nemotron-3-super-120b-a12b|Nemotron 3 Super 120B A12B|262144||262144
requesty|nvidia-nemotron-3-ultra|Nemotron 3 Ultra 550B A55B|262144||131072
requesty|o4-mini@eu|o4-mini (EU)|200000||100000
requesty|qwen3.5-27b|Qwen3.5 27B|262144||65536
requesty|qwen3.5-2b|Qwen3.5 2B|262144||81920
requesty|qwen3.5-35b-a3b|Qwen3.5 35B-A3B|262144||65536
requesty|qwen3.6-plus|Qwen3.6 Plus|1000000||65536
requesty|qwen3.7-max|Qwen3.7 Max|1048576||131072
requesty|qwen3.7-plus|Qwen3.7 Plus|1048576||131072
requesty|qwen3.8-2.4T-A95B|Qwen3.8 2.4T A95B|262144||262144
requesty|qwen3.8-2.4T-A95B@eu|Qwen3.8 2.4T A95B (EU)|1000000||262144
requesty|qwen3.8-flash|Qwen3.8 Flash|1048576||131072
requesty|qwen3.8-flash-next|Qwen3.8 Flash Next|262144||262144
requesty|qwen3.8-flash-next@eu|Qwen3.8 Flash Next (EU)|262144||262144
requesty|qwen3.8-max|Qwen3.8 Max|1048576||131072
requesty|seed-1.8|Seed 1.8|256000||64000
requesty|seed-2.0-code|Seed 2.0 Code|256000||131072
requesty|seed-2.0-mini|Seed 2.0 Mini|256000||32000
requesty|seed-2.0-pro|Seed 2.0 Pro|256000||128000
requesty|step-3.7-flash|Step 3.7 Flash|262144||256000
requesty|step-5-preview|Step 5 Preview|1048576||65536
routing-run|claude-opus-4-8|Claude Opus 4.8|1000000||32000
routing-run|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
routing-run|deepseek-v4-flash|DeepSeek V4 Flash|1000000||64000
routing-run|deepseek-v4-pro|DeepSeek V4 Pro|1000000||64000
routing-run|glm-5.2|GLM-5.2|200000||32000
routing-run|glm-5.2-nitro|GLM 5.2 Nitro|200000||32000
routing-run|gpt-5.6-luna|GPT-5.6 Luna|1000000|922000|128000
routing-run|gpt-5.6-sol|GPT-5.6 Sol|1000000|922000|128000
routing-run|gpt-5.6-terra|GPT-5.6 Terra|1000000|922000|128000
routing-run|kimi-k2.6|Kimi K2.6|200000||32000
routing-run|kimi-k2.6-nitro|Kimi K2.6 Nitro|200000||32000
routing-run|kimi-k2.7-code|Kimi K2.7 Code|200000||32000
routing-run|kimi-k2.7-code-nitro|Kimi K2.7 Code Nitro|200000||32000
routing-run|nemotron-3-ultra|Nemotron 3 Ultra 550B A55B|131072||32000
routing-run|qwen3.5-9b|Qwen3.5 9B|262144||32000
ruapi|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
ruapi|claude-opus-5-5|Claude Opus 5.5|1000000||128000
ruapi|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
ruapi|deepseek-flash|DeepSeek Flash|1000000||384000
ruapi|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
ruapi|gpt-5.4|GPT-5.4|1050000|922000|128000
ruapi|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
ruapi|gpt-5.5|GPT-5.5|1050000|922000|128000
ruapi|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
runcrate|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B-A22B Instruct 2507|262144||16384
runcrate|Qwen/Qwen3-Coder-480B-A35B-Instruct-Turbo|Qwen3-Coder 480B-A35B Instruct|262144||65536
runcrate|Qwen/Qwen3.8-Flash|Qwen3.8 Flash|1000000||131072
runcrate|deepseek-ai/DeepSeek-V3.2|DeepSeek V3.2|163840||16384
runcrate|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
runcrate|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
runcrate|meta-llama/Llama-3.3-70B-Instruct-Turbo|Llama 3.3 70B Instruct Turbo|131072||16384
runcrate|moonshotai/Kimi-K2.6|Kimi K2.6|262144||16384
runcrate|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
runcrate|zai-org/GLM-5.3|GLM-5.3|1048576||131072
runcrate|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||131072
runinfra|Inferact/Qwen3.8-2.4T-A95B-NVFP4|Qwen3.8 2.4T A95B (NVFP4)|262144||32768
runinfra|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
runinfra|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||32768
runinfra|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1048576||32768
runinfra|nvidia/NVIDIA-Nemotron-3.5-Lightning-30B-A3B-BF16|Nemotron 3.5 Lightning 30B A3B|262144||32768
runinfra|ornith-ai/Ornith-1.5-35B-A3B|Ornith 1.5 35B A3B|262144||32768
runinfra|stepfun-ai/Step-5-Preview|Step 5 Preview|1048576||32768
runinfra|zai-org/GLM-5.3|GLM-5.3|1048576||65536
runinfra|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||32768
sagg|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|400000||16000
sakana|fugu|Fugu|1000000||1000000
sakana|fugu-ultra|Fugu Ultra|1000000||1000000
sakana|fugu-ultra-20260615|Fugu Ultra|1000000||1000000
sakana|sakana-namazu|Sakana Namazu|262144||65536
salad-cloud|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144|262144|262144
sambanova|GLM-5.3||1048576||1048576
sambanova|Meta-Llama-3.3-70B-Instruct|Llama-3.3-70B-Instruct|131072||3072
sambanova|MiniMax-M3.1-Flash||1048576||1048576
sambanova|gemma-4-31B-it|Gemma 4 31B IT|131072||131072
sambanova|gpt-oss-120b|GPT OSS 120B|131072||131072
sandbase|alibaba/qwen3.7-max|Qwen3.7 Max|1000000||131072
sandbase|alibaba/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
sandbase|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
sandbase|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
sandbase|moonshotai/kimi-k3|Kimi K3|1048576||1048576
sandbase|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
sandbase|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
sandbase|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
sandbase|z-ai/glm-5.3|GLM-5.3|1000000||131072
sandbase|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
sap-ai-core|amazon--nova-lite||1000000||64000
sap-ai-core|amazon--nova-micro||128000||8192
sap-ai-core|amazon--nova-pro||300000||8192
sap-ai-core|amazon--titan-embed-text||8192||1536
sap-ai-core|anthropic--claude-3-haiku||200000||4096
sap-ai-core|anthropic--claude-4-opus||200000||32000
sap-ai-core|anthropic--claude-4-sonnet||200000||64000
sap-ai-core|anthropic--claude-4.5-haiku||200000||64000
sap-ai-core|anthropic--claude-4.5-opus||200000||64000
sap-ai-core|anthropic--claude-4.5-sonnet||200000||64000
sap-ai-core|anthropic--claude-4.6-opus||1000000||128000
sap-ai-core|anthropic--claude-4.6-sonnet||1000000||64000
sap-ai-core|anthropic--claude-4.7-opus||1000000||128000
sap-ai-core|anthropic--claude-4.8-opus||1000000||128000
sap-ai-core|cohere--command-a-reasoning||256000||32000
sap-ai-core|gemini-2.5-flash||1048576||65536
sap-ai-core|gemini-2.5-flash-lite||1048576||65536
sap-ai-core|gemini-2.5-pro||1048576||65536
sap-ai-core|gemini-3.1-flash-lite||1048576||65536
sap-ai-core|gemini-3.5-flash||1048576||65536
sap-ai-core|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
sap-ai-core|gemini-3.6-flash|Gemini 3.6 Flash|1048576||65536
sap-ai-core|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
sap-ai-core|gemini-embedding|Gemini Embedding 001|2048||1
sap-ai-core|gemini-embedding-2|Gemini Embedding 2|8192||3072
sap-ai-core|gpt-4.1||1047576||32768
sap-ai-core|gpt-4.1-mini||1047576||32768
sap-ai-core|gpt-4.1-nano||1047576||32768
sap-ai-core|gpt-5||400000|272000|128000
sap-ai-core|gpt-5-mini||400000|272000|128000
sap-ai-core|gpt-5-nano||400000|272000|128000
sap-ai-core|gpt-5.2||400000|272000|128000
sap-ai-core|gpt-5.4||1050000|922000|128000
sap-ai-core|gpt-5.5||1050000|922000|128000
sap-ai-core|gpt-5.6-luna||1050000|922000|128000
sap-ai-core|gpt-5.6-sol||1050000|922000|128000
sap-ai-core|gpt-5.6-terra||1050000|922000|128000
sap-ai-core|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
sap-ai-core|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
sap-ai-core|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
sap-ai-core|mistralai--mistral-medium|Mistral Medium 3.5|262144||262144
sap-ai-core|mistralai--mistral-medium-instruct||128000||128000
sap-ai-core|mistralai--mistral-small||128000||128000
sap-ai-core|nvidia--llama-3.2-nv-embedqa-1b||8192||4096
sap-ai-core|nvidia--llama-nemotron-embed-1b|Llama Nemotron Embed 1B v2|8192||2048
sap-ai-core|sap-abap-1||32768||4096
sap-ai-core|sonar||128000||4096
sap-ai-core|sonar-deep-research||128000||32768
sap-ai-core|sonar-pro||200000||8192
sap-ai-core|text-embedding-3-large||8191||3072
sap-ai-core|text-embedding-3-small||8191||1536
sarvam|sarvam-105b|Sarvam-105B|131072||131072
sarvam|sarvam-30b|Sarvam-30B|65536||65536
scaleway|bge-multilingual-gemma2|BGE Multilingual Gemma2|8191||
scaleway|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|256000||32768
scaleway|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|256000||32768
scaleway|gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|256000||16384
scaleway|glm-5.2|GLM-5.2|256000||16384
scaleway|glm-5.3|GLM-5.3|256000||16384
scaleway|gpt-oss-120b|GPT-OSS 120B|128000||128000
scaleway|lightonocr-3-0.8b|LightOnOCR-3 0.8B|262144||16384
scaleway|llama-3.3-70b-instruct|Llama-3.3-70B-Instruct|100000||16384
scaleway|mistral-medium-3.5-128b|Mistral Medium 3.5 128B|256000||16384
scaleway|mistral-small-3.2-24b-instruct-2506|Mistral Small 3.2 24B Instruct (2506)|128000||32768
scaleway|qwen3-235b-a22b-instruct-2507|Qwen3 235B A22B Instruct 2507|260000||16384
scaleway|qwen3-embedding-8b|Qwen3 Embedding 8B|32768||
scaleway|qwen3.5-397b-a17b|Qwen3.5 397B A17B|256000||16384
scaleway|qwen3.6-35b-a3b|Qwen3.6 35B A3B|128000||16384
scaleway|qwen3.8-27b|Qwen3.8 27B|262144||32768
scnet-token-plan|DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||384000
scnet-token-plan|DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1000000||384000
scnet-token-plan|DeepSeek-V4-Pro|DeepSeek V4 Pro|1000000||384000
scnet-token-plan|DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1000000||384000
scnet-token-plan|DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1000000||384000
scnet-token-plan|GLM-5||204800||131072
scnet-token-plan|GLM-5.1||200000||131072
scnet-token-plan|GLM-5.2||1000000||131072
scnet-token-plan|GLM-5.3||1000000||131072
scnet-token-plan|GLM-5.3-Flash||1000000||131072
scnet-token-plan|Kimi-K2.5|Kimi K2.5|262144||262144
scnet-token-plan|Kimi-K2.6|Kimi K2.6|262144||262144
scnet-token-plan|Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
scnet-token-plan|Kimi-K3|Kimi K3|1048576||1048576
scnet-token-plan|MiniMax-M2.5||204800||131072
scnet-token-plan|MiniMax-M2.7||204800||131072
scnet-token-plan|MiniMax-M3||1048576||512000
scnet-token-plan|Qwen3.8-Flash|Qwen3.8 Flash|1000000||131072
scnet-token-plan|Qwen3.8-Max|Qwen3.8 Max|1000000||131072
scx-ai|DeepSeek-V4-flash|DeepSeek V4 Flash|1000000||384000
scx-ai|DeepSeek-V4-pro|DeepSeek V4 Pro|1000000||384000
scx-ai|DeepSeek-V4.1-flash|DeepSeek V4.1 Flash|1000000||384000
scx-ai|DeepSeek-V4.1-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
scx-ai|GLM-5.2||1000000||131072
scx-ai|GLM-5.2-Fast|GLM-5.2 Turbo|1000000||131072
scx-ai|GLM-5.3||1000000||131072
scx-ai|GLM-5.3-Flash||1000000||131072
scx-ai|Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
scx-ai|Kimi-K3|Kimi K3|1048576||1048576
scx-ai|Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
scx-ai|MiniMax-M2.7||196608||196608
scx-ai|Qwen3.8-Max|Qwen3.8 Max|1000000|983616|131072
scx-ai|gpt-oss-120b|GPT OSS 120B|131072||131072
sensenova|deepseek-flash|DeepSeek V4.1 Flash|1048576||65536
sensenova|deepseek-v4-flash|DeepSeek V4 Flash|1000000||65536
sensenova|deepseek-v4-pro|DeepSeek V4 Pro|1048576||65536
sensenova|glm-5.2|GLM-5.2|1000000||131072
sensenova|kimi-k3|Kimi K3|1048576||65536
sensenova|sensenova-6.8-flash-lite|SenseNova 6.8 Flash Lite|262144||65536
siliconflow|ByteDance-Seed/Seed-OSS-36B-Instruct||262000||262000
siliconflow|MiniMaxAI/MiniMax-M2.5||197000||131000
siliconflow|MiniMaxAI/MiniMax-M3|MiniMax-M3|1048576||131000
siliconflow|Qwen/Qwen2.5-72B-Instruct||33000||4000
siliconflow|Qwen/Qwen2.5-7B-Instruct||33000||4000
siliconflow|Qwen/Qwen3-14B||131000||131000
siliconflow|Qwen/Qwen3-30B-A3B-Instruct-2507||262000||262000
siliconflow|Qwen/Qwen3-32B||131000||131000
siliconflow|Qwen/Qwen3-8B||131000||131000
siliconflow|Qwen/Qwen3-Coder-30B-A3B-Instruct||262000||262000
siliconflow|Qwen/Qwen3-Coder-480B-A35B-Instruct||262000||262000
siliconflow|Qwen/Qwen3-VL-30B-A3B-Instruct||262000||262000
siliconflow|Qwen/Qwen3-VL-30B-A3B-Thinking||262000||262000
siliconflow|Qwen/Qwen3-VL-32B-Instruct||262000||262000
siliconflow|Qwen/Qwen3-VL-32B-Thinking||262000||262000
siliconflow|Qwen/Qwen3-VL-8B-Instruct||262000||262000
siliconflow|Qwen/Qwen3.5-122B-A10B|Qwen3.5 122B-A10B|262144||262144
siliconflow|Qwen/Qwen3.5-27B|Qwen3.5 27B|262144||262144
siliconflow|Qwen/Qwen3.5-35B-A3B|Qwen3.5 35B-A3B|262144||262144
siliconflow|Qwen/Qwen3.5-397B-A17B|Qwen3.5 397B-A17B|262144||262144
siliconflow|Qwen/Qwen3.5-9B||262144||262144
siliconflow|Qwen/Qwen3.6-27B|Qwen3.6 27B|262144||262144
siliconflow|Qwen/Qwen3.6-35B-A3B|Qwen3.6 35B-A3B|262144||262144
siliconflow|Qwen/Qwen3.8-2.4T-A95B|Qwen3.8 2.4T A95B|1049000||131000
siliconflow|deepseek-ai/DeepSeek-R1||164000||164000
siliconflow|deepseek-ai/DeepSeek-V3||164000||164000
siliconflow|deepseek-ai/DeepSeek-V3.1||164000||164000
siliconflow|deepseek-ai/DeepSeek-V3.1-Terminus||164000||164000
siliconflow|deepseek-ai/DeepSeek-V3.2||164000||164000
siliconflow|deepseek-ai/DeepSeek-V3.2-Exp||164000||164000
siliconflow|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||384000
siliconflow|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1000000||384000
siliconflow|deepseek-ai/DeepSeek-V4-Flash-Vision-Exp|DeepSeek V4 Flash Vision Exp|1000000||384000
siliconflow|deepseek-ai/DeepSeek-V4-Pro|DeepSeek V4 Pro|1000000||384000
siliconflow|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1000000||384000
siliconflow|google/gemma-4-12B-it|Gemma 4 12B IT|262144||262144
siliconflow|google/gemma-4-26B-A4B-it|Gemma 4 26B A4B IT|262144||262144
siliconflow|google/gemma-4-31B-it|Gemma 4 31B IT|262144||262144
siliconflow|inclusionAI/Ling-flash-2.0||131000||131000
siliconflow|meituan-longcat/LongCat-2.0|LongCat-2.0|1049000||131072
siliconflow|moonshotai/Kimi-K2.5||262000||262000
siliconflow|moonshotai/Kimi-K2.6||262000||262000
siliconflow|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
siliconflow|moonshotai/Kimi-K3|Kimi K3|1048576||262000
siliconflow|nex-agi/Nex-N2-Pro|Nex-N2-Pro|262144||256000
siliconflow|openai/gpt-oss-120b||131000||8000
siliconflow|openai/gpt-oss-20b||131000||8000
siliconflow|stepfun-ai/Step-3.5-Flash||262000||66000
siliconflow|tencent/Hunyuan-A13B-Instruct||131000||131000
siliconflow|tencent/Hy3|Hy3|262144|192000|262144
siliconflow|zai-org/GLM-4.5-Air||131000||131000
siliconflow|zai-org/GLM-5||205000||131072
siliconflow|zai-org/GLM-5.1||205000||131000
siliconflow|zai-org/GLM-5.2|GLM-5.2|1049000||262000
siliconflow|zai-org/GLM-5.3|GLM-5.3|1049000||262000
siliconflow|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1049000||262000
siliconflow|zai-org/GLM-5V-Turbo||200000||131072
siliconflow-cn|ByteDance-Seed/Seed-OSS-36B-Instruct||262000||262000
siliconflow-cn|PaddlePaddle/PaddleOCR-VL-1.5||16384||16384
siliconflow-cn|Pro/deepseek-ai/DeepSeek-R1||164000||164000
siliconflow-cn|Pro/deepseek-ai/DeepSeek-V3||164000||164000
siliconflow-cn|Pro/deepseek-ai/DeepSeek-V3.1-Terminus||164000||164000
siliconflow-cn|Pro/deepseek-ai/DeepSeek-V3.2||164000||164000
siliconflow-cn|Pro/moonshotai/Kimi-K2.5||262000||262000
siliconflow-cn|Pro/moonshotai/Kimi-K2.6||262000||262000
siliconflow-cn|Pro/zai-org/GLM-5||205000||205000
siliconflow-cn|Pro/zai-org/GLM-5.1||205000||205000
siliconflow-cn|Qwen/Qwen2.5-72B-Instruct||33000||4000
siliconflow-cn|Qwen/Qwen2.5-7B-Instruct||33000||4000
siliconflow-cn|Qwen/Qwen3-14B||131000||131000
siliconflow-cn|Qwen/Qwen3-30B-A3B-Instruct-2507||262000||262000
siliconflow-cn|Qwen/Qwen3-32B||131000||131000
siliconflow-cn|Qwen/Qwen3-8B||131000||131000
siliconflow-cn|Qwen/Qwen3-Coder-30B-A3B-Instruct||262000||262000
siliconflow-cn|Qwen/Qwen3-VL-30B-A3B-Instruct||262000||262000
siliconflow-cn|Qwen/Qwen3-VL-30B-A3B-Thinking||262000||262000
siliconflow-cn|Qwen/Qwen3-VL-32B-Instruct||262000||262000
siliconflow-cn|Qwen/Qwen3-VL-32B-Thinking||262000||262000
siliconflow-cn|Qwen/Qwen3-VL-8B-Instruct||262000||262000
siliconflow-cn|Qwen/Qwen3.5-122B-A10B||262144||65536
siliconflow-cn|Qwen/Qwen3.5-27B||262144||65536
siliconflow-cn|Qwen/Qwen3.5-35B-A3B||262144||65536
siliconflow-cn|Qwen/Qwen3.5-4B||262144||65536
siliconflow-cn|Qwen/Qwen3.5-9B||262144||65536
siliconflow-cn|Qwen/Qwen3.6-27B|Qwen3.6 27B|262144||65536
siliconflow-cn|Qwen/Qwen3.6-35B-A3B||262144||65536
siliconflow-cn|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
siliconflow-cn|deepseek-ai/DeepSeek-OCR||8192||8192
siliconflow-cn|deepseek-ai/DeepSeek-R1||164000||164000
siliconflow-cn|deepseek-ai/DeepSeek-V3||164000||164000
siliconflow-cn|deepseek-ai/DeepSeek-V3.1-Terminus||164000||164000
siliconflow-cn|deepseek-ai/DeepSeek-V3.2||164000||164000
siliconflow-cn|deepseek-ai/DeepSeek-V4-Flash|DeepSeek V4 Flash|1000000||384000
siliconflow-cn|deepseek-ai/DeepSeek-V4-Pro||1049000||393000
siliconflow-cn|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1000000||384000
siliconflow-cn|inclusionAI/Ling-flash-2.0||131000||131000
siliconflow-cn|stepfun-ai/Step-3.5-Flash||262000||262000
siliconflow-cn|tencent/Hunyuan-A13B-Instruct||131000||131000
siliconflow-cn|zai-org/GLM-4.5-Air||131000||131000
siliconflow-cn|zai-org/GLM-4.5V|GLM-4.5V|65536||16384
siliconflow-cn|zai-org/GLM-5.2|GLM-5.2|1049000||262000
siliconflow-cn|zai-org/GLM-5.3|GLM-5.3|1048576||131072
siliconflow-cn|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048576||131072
snowflake-cortex|claude-fable-5|Claude Fable 5|1000000||128000
snowflake-cortex|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
snowflake-cortex|claude-opus-4-5|Claude Opus 4.5 (latest)|200000||64000
snowflake-cortex|claude-opus-4-6|Claude Opus 4.6|1000000||128000
snowflake-cortex|claude-opus-4-7|Claude Opus 4.7|1000000||128000
snowflake-cortex|claude-opus-4-8|Claude Opus 4.8|1000000||128000
snowflake-cortex|claude-opus-5|Claude Opus 5|1000000||128000
snowflake-cortex|claude-sonnet-4-5|Claude Sonnet 4.5 (latest)|200000||64000
snowflake-cortex|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
snowflake-cortex|claude-sonnet-5|Claude Sonnet 5|1000000||64000
snowflake-cortex|deepseek-r1|DeepSeek-R1|128000||32768
snowflake-cortex|gemini-3.1-pro|Gemini 3.1 Pro Preview|1000000||64000
snowflake-cortex|mistral-large2|Mistral Large 2407|128000||8192
snowflake-cortex|openai-gpt-4.1|GPT-4.1|128000||32000
snowflake-cortex|openai-gpt-5|GPT-5|272000|272000|8192
snowflake-cortex|openai-gpt-5-mini|GPT-5 Mini|272000|272000|8192
snowflake-cortex|openai-gpt-5-nano|GPT-5 Nano|272000|272000|8192
snowflake-cortex|openai-gpt-5.1|GPT-5.1|272000|272000|8192
snowflake-cortex|openai-gpt-5.2|GPT-5.2|400000|272000|128000
snowflake-cortex|openai-gpt-5.4|GPT-5.4|1050000|922000|128000
snowflake-cortex|openai-gpt-5.5|GPT-5.5|1050000|922000|128000
snowflake-cortex|openai-gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
snowflake-cortex|openai-gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
snowflake-cortex|openai-gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
snowflake-cortex|snowflake-llama3.3-70b|Llama-3.3-70B-Instruct|128000||4096
sokkan|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
sokkan|openai/gpt-oss-20b|GPT OSS 20B|65536||65536
sokkan|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||32768
sokkan|qwen/qwen3.6-35b-a3b-eu|Qwen3.6 35B-A3B (EU)|262144||32768
sokkan|qwen/qwen3.8-27b|Qwen3.8 27B|131072||32768
sparrowcodes|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
sparrowcodes|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
sparrowcodes|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
sparrowcodes|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
sparrowcodes|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||131072
sparrowcodes|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
sparrowcodes|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
sparrowcodes|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
sparrowcodes|google/gemini-4-argon|Gemini 4 Argon|1048576||65536
sparrowcodes|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
sparrowcodes|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
sparrowcodes|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
sparrowcodes|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
sparrowcodes|qwen/qwen3.7-flash|Qwen3.7 Flash|1000000|991808|65536
sparrowcodes|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||65536
sparrowcodes|sparrow/auto|Sparrow Auto|262144||65536
sparrowcodes|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||65536
sparrowcodes|z-ai/glm-4.7-flash|GLM-4.7-Flash|200000||65536
sparrowcodes|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
stackit|Qwen/Qwen3-VL-235B-A22B-Instruct-FP8|Qwen3-VL 235B|218000||16384
stackit|Qwen/Qwen3-VL-Embedding-8B|Qwen3-VL Embedding 8B|32000||4096
stackit|Qwen/Qwen3.6-27B|Qwen3.6 27B|262144||16384
stackit|cortecs/Llama-3.3-70B-Instruct-FP8-Dynamic|Llama 3.3 70B|128000||4096
stackit|google/gemma-3-27b-it|Gemma 3 27B|37000||4096
stackit|intfloat/e5-mistral-7b-instruct|E5 Mistral 7B|4096||4096
stackit|openai/gpt-oss-120b|GPT OSS 120B|131000||8192
stackit|openai/gpt-oss-20b|GPT OSS 20B|131072||8192
standardcompute|anthropic/claude-fable-5|Claude Fable 5|1000000|850000|50000
standardcompute|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000|850000|50000
standardcompute|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000|850000|50000
standardcompute|anthropic/claude-opus-5|Claude Opus 5|1000000|850000|50000
standardcompute|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000|850000|50000
standardcompute|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000|850000|50000
standardcompute|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000|850000|50000
standardcompute|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000|850000|50000
standardcompute|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000|850000|50000
standardcompute|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000|850000|50000
standardcompute|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000|850000|50000
standardcompute|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000|850000|50000
standardcompute|google/gemini-2.5-flash|Gemini 2.5 Flash|1048576|850000|50000
standardcompute|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576|850000|50000
standardcompute|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576|850000|50000
standardcompute|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576|850000|50000
standardcompute|google/gemini-3.8-flash|Gemini 3.8 Flash|1048576|850000|50000
standardcompute|minimax/minimax-m3|MiniMax-M3|1048576|850000|50000
standardcompute|mistralai/mistral-large-4-0|Mistral Large 4|1048576|850000|50000
standardcompute|moonshotai/kimi-k3|Kimi K3|1048576|850000|50000
standardcompute|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|850000|50000
standardcompute|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|850000|50000
standardcompute|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|850000|50000
standardcompute|openai/gpt-6-astra|GPT-6 Astra|1050000|850000|50000
standardcompute|openai/gpt-6-luna|GPT-6 Luna|1050000|850000|50000
standardcompute|qwen/qwen3.7-flash|Qwen3.7 Flash|1000000|850000|50000
standardcompute|qwen/qwen3.7-max|Qwen3.7 Max|1000000|850000|50000
standardcompute|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000|850000|50000
standardcompute|qwen/qwen3.8-27b|Qwen3.8 27B|262144||32768
standardcompute|qwen/qwen3.8-flash|Qwen3.8 Flash|1000000|850000|50000
standardcompute|qwen/qwen3.8-max-0902|Qwen3.8 Max 0902|1000000|850000|50000
standardcompute|standardcompute|Standard Compute|1000000|850000|50000
standardcompute|x-ai/grok-4.3|Grok 4.3|1000000|850000|30000
standardcompute|xiaomi/mimo-v2.5|MiMo-V2.5|1048576|850000|50000
standardcompute|xiaomi/mimo-v2.5-pro|MiMo-V2.5-Pro|1048576|850000|50000
standardcompute|xiaomi/mimo-v2.6-flash|MiMo-V2.6-Flash|1048576|850000|50000
standardcompute|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576|850000|50000
standardcompute|z-ai/glm-5.2|GLM-5.2|1000000|850000|50000
standardcompute|z-ai/glm-5.3|GLM-5.3|1000000|850000|50000
standardcompute|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000|850000|50000
steadyrouter|MiniMax-M3||1048576||512000
steadyrouter|claude-fable-5-1|Claude Fable 5.1|1000000||128000
steadyrouter|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
steadyrouter|claude-opus-5-5|Claude Opus 5.5|1000000||128000
steadyrouter|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
steadyrouter|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
steadyrouter|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
steadyrouter|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
steadyrouter|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
steadyrouter|gemini-4-argon|Gemini 4 Argon|1048576||65536
steadyrouter|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
steadyrouter|gpt-5.4|GPT-5.4|1050000|922000|128000
steadyrouter|gpt-5.4-mini|GPT-5.4 mini|400000|272000|128000
steadyrouter|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
steadyrouter|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
steadyrouter|grok-4.7|Grok 4.7|500000||500000
steadyrouter|kimi-k2.6|Kimi K2.6|262144||262144
steadyrouter|kimi-k3|Kimi K3|1048576||1048576
steadyrouter|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
steadyrouter|qwen3.8-max|Qwen3.8 Max|1000000||131072
stepfun|step-3.5-flash|Step 3.5 Flash|256000|256000|256000
stepfun|step-3.5-flash-2603|Step 3.5 Flash 2603|256000|256000|256000
stepfun|step-3.7-flash|Step 3.7 Flash|256000|256000|256000
stepfun|step-5-preview|Step 5 Preview|1000000|1000000|65536
stepfun-ai|step-3.5-flash|Step 3.5 Flash|256000|256000|256000
stepfun-ai|step-3.5-flash-2603|Step 3.5 Flash 2603|256000|256000|256000
stepfun-ai|step-3.7-flash|Step 3.7 Flash|256000|256000|256000
stepfun-ai|step-5-preview|Step 5 Preview|1024000|1024000|65536
stepfun-ai-step-plan|step-3.5-flash|Step 3.5 Flash|256000|256000|256000
stepfun-ai-step-plan|step-3.5-flash-2603|Step 3.5 Flash 2603|256000|256000|256000
stepfun-ai-step-plan|step-3.7-flash|Step 3.7 Flash|256000|256000|256000
stepfun-ai-step-plan|step-5-preview|Step 5 Preview|1000000|1000000|65536
stepfun-step-plan|step-3.5-flash|Step 3.5 Flash|256000|256000|256000
stepfun-step-plan|step-3.5-flash-2603|Step 3.5 Flash 2603|256000|256000|256000
stepfun-step-plan|step-3.7-flash|Step 3.7 Flash|256000|256000|256000
stepfun-step-plan|step-5-preview|Step 5 Preview|1000000|1000000|65536
stepfun-step-plan|step-router-v1|Step Router v1|256000|256000|256000
stepping-stone|BAAI/bge-m3|BGE M3|8192||
stepping-stone|BAAI/bge-reranker-v2-m3|BGE Reranker V2 M3|8192||
stepping-stone|MiniMaxAI/MiniMax-M2.5|MiniMax-M2.5|196608||131072
stepping-stone|NVIDIA/NVIDIA-Nemotron-3-Super-120B-A12B|Nemotron 3 Super 120B A12B|131072||131072
stepping-stone|Qwen/Qwen3-Coder-Next|Qwen3 Coder Next|262144||65536
stepping-stone|Qwen/Qwen3.5-35B-A3B-FP8|Qwen3.5 35B-A3B FP8|131072||65536
stepping-stone|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
stepping-stone|allenai/olmOCR-2-7B|olmOCR 2 7B|8192||8192
stepping-stone|apertus-ai/Apertus-v1.5-8B|Apertus v1.5 8B|131072||8192
stepping-stone|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|524288||384000
stepping-stone|google/gemma-4-31B-it|Gemma 4 31B IT|163840||32768
stepping-stone|lightonai/LightOnOCR-2-1B|LightOnOCR 2 1B|16384||16384
stepping-stone|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
stepping-stone|opendatalab/MinerU2.5-2509-1.2B|MinerU2.5 2509 1.2B|16384||16384
stepping-stone|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|262144||131072
subconscious|subconscious/deepseek-v4.1-flash-marathon|DeepSeek V4.1 Flash Marathon|5000000||384000
subconscious|subconscious/glm-5.3-marathon|GLM-5.3 Marathon|5000000||131072
submodel|Qwen/Qwen3-235B-A22B-Instruct-2507|Qwen3 235B A22B Instruct 2507|262144||131072
submodel|Qwen/Qwen3-235B-A22B-Thinking-2507|Qwen3 235B A22B Thinking 2507|262144||131072
submodel|Qwen/Qwen3-Coder-480B-A35B-Instruct-FP8|Qwen3 Coder 480B A35B Instruct|262144||262144
submodel|deepseek-ai/DeepSeek-R1-0528|DeepSeek R1 0528|75000||75000
submodel|deepseek-ai/DeepSeek-V3-0324|DeepSeek V3 0324|75000||75000
submodel|deepseek-ai/DeepSeek-V3.1|DeepSeek V3.1|75000||75000
submodel|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
submodel|zai-org/GLM-4.5-Air|GLM 4.5 Air|131072||131072
submodel|zai-org/GLM-4.5-FP8|GLM 4.5 FP8|131072||131072
superbot-gg|superbot||1000000||131072
superbot-gg|superbot-fast||500000||131072
superbot-gg|superbot-fast-fast|superbot-fast Fast|500000||131072
synthetic|hf:Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
synthetic|hf:deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|524288||65536
synthetic|hf:moonshotai/Kimi-K3|Kimi K3|524288||65536
synthetic|hf:moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|524288||65536
synthetic|hf:openai/gpt-oss-120b|GPT OSS 120B|131072||65536
synthetic|hf:zai-org/GLM-4.7-Flash|GLM-4.7-Flash|196608||65536
synthetic|hf:zai-org/GLM-5.3|GLM-5.3|524288||65536
synthetic|hf:zai-org/GLM-5.3-Flash|GLM-5.3-Flash|524288||65536
synthorai|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
synthorai|claude-opus-5|Claude Opus 5|1000000||128000
synthorai|claude-opus-5-5|Claude Opus 5.5|1000000||128000
synthorai|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
synthorai|deepseek-v4-pro|DeepSeek V4 Pro 0813|1000000||393216
synthorai|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||393216
synthorai|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
synthorai|glm-5.3|GLM-5.3|1000000||131072
synthorai|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
synthorai|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
synthorai|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
synthorai|kimi-k3|Kimi K3|1048576||1048576
teamorouter|claude-opus-5-5|Claude Opus 5.5|1000000||128000
teamorouter|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
teamorouter|deepseek-flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
teamorouter|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
teamorouter|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
teamorouter|glm-5.3|GLM-5.3|1000000||131072
teamorouter|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
teamorouter|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
teamorouter|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
teamorouter|qwen3.8-max|Qwen3.8 Max|1000000||131072
teapot-router|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
teapot-router|claude-opus-5|Claude Opus 5|1000000||128000
teapot-router|claude-opus-5-5|Claude Opus 5.5|1000000||128000
teapot-router|claude-sonnet-5|Claude Sonnet 5|1000000||128000
teapot-router|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
teapot-router|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
teapot-router|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
tencent-coding-plan|glm-5|GLM-5|202752||16384
tencent-coding-plan|hunyuan-2.0-instruct|Tencent HY 2.0 Instruct|131072||16384
tencent-coding-plan|hunyuan-2.0-thinking|Tencent HY 2.0 Think|131072||16384
tencent-coding-plan|hunyuan-t1|Hunyuan-T1|131072||16384
tencent-coding-plan|hunyuan-turbos|Hunyuan-TurboS|131072||16384
tencent-coding-plan|kimi-k2.5|Kimi-K2.5|262144||32768
tencent-coding-plan|minimax-m2.5|MiniMax-M2.5|204800||32768
tencent-coding-plan|tc-code-latest|Auto|131072||16384
tencent-token-plan|deepseek/deepseek-flash|DeepSeek V4.1 Flash 1017|1000000||384000
tencent-token-plan|deepseek/deepseek-v4-pro|DeepSeek V4 Pro 0813|1000000||384000
tencent-token-plan|glm-5-2|GLM-5.2|1000000||131072
tencent-token-plan|glm-5-3|GLM-5.3|1000000||131072
tencent-token-plan|glm-5.2|GLM-5.2|1000000||131072
tencent-token-plan|glm-5.3|GLM-5.3|1000000||131072
tencent-token-plan|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
tencent-token-plan|hy3|Hy3|256000|192000|128000
tencent-token-plan|hy4|Hy4|1048576|983010|65536
tencent-token-plan|hy4-preview|Hy4 preview|1024000||64000
tencent-token-plan|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
tencent-token-plan|kimi-k3|Kimi K3|1048576||1048576
tencent-token-plan|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
tencent-token-plan|minimax-m-3-0|MiniMax-M3|1048576||512000
tencent-token-plan|minimax-m3|MiniMax-M3|1048576||512000
tencent-tokenhub|hy3|Hy3|256000|192000|128000
tencent-tokenhub|hy3-preview|Hy3 preview|256000||64000
tencent-tokenhub|hy4|Hy4|1048576|983010|65536
tencent-tokenhub|hy4-preview|Hy4 preview|1024000||64000
tensorx|deepseek/deepseek-r1-0528|DeepSeek R1-0528|164000||8192
tensorx|deepseek/deepseek-v3.2|DeepSeek V3.2|163840||163840
tensorx|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||384000
tensorx|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1048576||384000
tensorx|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1048576||64000
tensorx|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
tensorx|minimax/minimax-m2.5|MiniMax-M2.5|196608||65536
tensorx|minimax/minimax-m3|MiniMax-M3|1048576||131072
tensorx|moonshotai/kimi-k2.5|Kimi K2.5|262144||262144
tensorx|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
tensorx|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
tensorx|moonshotai/kimi-k3|Kimi K3|1048576||1048576
tensorx|qwen/qwen3-235b-a22b-2507|Qwen3 235B-A22B-2507|131000||131000
tensorx|qwen/qwen3.5-122b-a10b|Qwen3.5 122B-A10B|262144||262144
tensorx|qwen/qwen3.5-9b|Qwen3.5 9B|262144||65536
tensorx|qwen/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||64000
tensorx|qwen/qwen3.8-27b|Qwen3.8 27B|262144||32768
tensorx|qwen/qwen3.8-flash-next|Qwen3.8 Flash Next|262144||64000
tensorx|z-ai/glm-5|GLM-5|202752||202752
tensorx|z-ai/glm-5-turbo|GLM-5-Turbo|202752||131072
tensorx|z-ai/glm-5.1|GLM-5.1|202752||202752
tensorx|z-ai/glm-5.2|GLM-5.2|1048576||131072
tensorx|z-ai/glm-5.3|GLM-5.3|1048576||64000
tensorx|z-ai/glm-5.3-flash|GLM-5.3-Flash|1048576||64000
tensorx|z-ai/glm-5v-turbo|GLM-5V-Turbo|202752||131072
tenstorrent|MiniMaxAI/MiniMax-M3.1-Flash|MiniMax-M3.1-Flash|1000000||512000
tenstorrent|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||65536
tenstorrent|zai-org/GLM-5.3|GLM-5.3|1044480||131072
tenstorrent|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|262000||131000
the-grid-ai|agent-max|Agent Max|1000000|922000|128000
the-grid-ai|agent-prime|Agent Prime|196608|120000|131072
the-grid-ai|agent-standard|Agent Standard|128000|120000|65536
the-grid-ai|bytedance-pro-latest|ByteDance Pro Latest|262144|256000|131072
the-grid-ai|claude-opus-latest|Claude Opus Latest|1000000|922000|128000
the-grid-ai|code-max|Code Max|1000000|922000|128000
the-grid-ai|code-prime|Code Prime|196608|120000|131072
the-grid-ai|code-standard|Code Standard|128000|120000|65536
the-grid-ai|deepseek-pro-latest|DeepSeek Pro Latest|1000000|922000|384000
the-grid-ai|gemini-pro-latest|Gemini Pro Latest|1000000|922000|65536
the-grid-ai|glm-latest|GLM Latest|1048576|917504|131072
the-grid-ai|gpt-sol-latest|GPT Sol Latest|1000000|922000|128000
the-grid-ai|kimi-latest|Kimi Latest|1048576|922000|943718
the-grid-ai|minimax-latest|MiniMax Latest|1000000|922000|512000
the-grid-ai|text-max|Text Max|1000000|922000|128000
the-grid-ai|text-prime|Text Prime|196608|120000|131072
the-grid-ai|text-standard|Text Standard|128000|120000|65536
therouter|openai/gpt-4o-mini|GPT-4o mini|128000||16384
thinkingmachines|Qwen/Qwen3-8B|Qwen3 8B|32768||32768
thinkingmachines|Qwen/Qwen3.5-35B-A3B-Base|Qwen3.5 35B-A3B Base|65536||65536
thinkingmachines|Qwen/Qwen3.5-397B-A17B|Qwen3.5 397B-A17B|65536||65536
thinkingmachines|Qwen/Qwen3.5-397B-A17B:peft:262144|Qwen3.5 397B-A17B|262144||262144
thinkingmachines|Qwen/Qwen3.5-4B|Qwen3.5 4B|65536||65536
thinkingmachines|Qwen/Qwen3.5-4B:peft:262144|Qwen3.5 4B|262144||262144
thinkingmachines|Qwen/Qwen3.5-9B|Qwen3.5 9B|65536||65536
thinkingmachines|Qwen/Qwen3.5-9B-Base|Qwen3.5 9B Base|65536||65536
thinkingmachines|Qwen/Qwen3.6-27B|Qwen3.6 27B|65536||65536
thinkingmachines|Qwen/Qwen3.6-35B-A3B|Qwen3.6 35B-A3B|65536||65536
thinkingmachines|Qwen/Qwen3.6-35B-A3B:peft:262144|Qwen3.6 35B-A3B|262144||262144
thinkingmachines|Qwen/Qwen3.8-27B|Qwen3.8 27B|65536||65536
thinkingmachines|Qwen/Qwen3.8-27B:peft:262144|Qwen3.8 27B|262144||262144
thinkingmachines|deepseek-ai/DeepSeek-V3.1|DeepSeek-V3.1|32768||32768
thinkingmachines|deepseek-ai/DeepSeek-V4.1-Flash-1017:peft:262144|DeepSeek V4.1 Flash 1017|262144||262144
thinkingmachines|deepseek-ai/DeepSeek-V4.1-Flash:peft:262144|DeepSeek V4.1 Flash|262144||262144
thinkingmachines|moonshotai/Kimi-K2.6|Kimi K2.6|32768||32768
thinkingmachines|moonshotai/Kimi-K2.6:peft:131072|Kimi K2.6|131072||131072
thinkingmachines|nvidia/NVIDIA-Nemotron-3-Nano-30B-A3B-BF16|Nemotron 3 Nano 30B A3B|65536||65536
thinkingmachines|nvidia/NVIDIA-Nemotron-3-Super-120B-A12B-BF16|Nemotron 3 Super 120B A12B|65536||65536
thinkingmachines|nvidia/NVIDIA-Nemotron-3-Super-120B-A12B-BF16:peft:262144|Nemotron 3 Super 120B A12B|262144||262144
thinkingmachines|nvidia/NVIDIA-Nemotron-3-Ultra-550B-A55B-BF16|Nemotron 3 Ultra 550B A55B|65536||65536
thinkingmachines|nvidia/NVIDIA-Nemotron-3-Ultra-550B-A55B-BF16:peft:262144|Nemotron 3 Ultra 550B A55B|262144||262144
thinkingmachines|nvidia/NVIDIA-Nemotron-3.5-Lightning-30B-A3B-BF16|Nemotron 3.5 Lightning 30B A3B|65536||65536
thinkingmachines|nvidia/NVIDIA-Nemotron-3.5-Lightning-30B-A3B-BF16:peft:262144|Nemotron 3.5 Lightning 30B A3B|262144||262144
thinkingmachines|nvidia/NVIDIA-Nemotron-3.5-Super-VL-120B-A12B-BF16|Nemotron 3.5 Super VL 120B A12B|65536||65536
thinkingmachines|nvidia/NVIDIA-Nemotron-3.5-Super-VL-120B-A12B-BF16:peft:262144|Nemotron 3.5 Super VL 120B A12B|262144||262144
thinkingmachines|openai/gpt-oss-120b|GPT OSS 120B|32768||32768
thinkingmachines|openai/gpt-oss-120b:peft:131072|GPT OSS 120B|131072||131072
thinkingmachines|openai/gpt-oss-20b|GPT OSS 20B|32768||32768
thinkingmachines|thinkingmachines/Inkling|Inkling|65536||65536
thinkingmachines|thinkingmachines/Inkling-Small|Inkling Small|65536||65536
thinkingmachines|thinkingmachines/Inkling-Small:peft:262144|Inkling Small|262144||262144
thinkingmachines|thinkingmachines/Inkling-Small:peft:262144:sampling-nvfp4|Inkling Small|262144||262144
thinkingmachines|thinkingmachines/Inkling:peft:262144|Inkling (256K)|262144||262144
thinkingmachines|thinkingmachines/Inkling:peft:262144:sampling-nvfp4|Inkling|262144||262144
thinkingmachines|zai-org/GLM-5.3-Flash:peft:262144|GLM-5.3-Flash|262144||262144
thinkingmachines|zai-org/GLM-5.3:peft:262144|GLM-5.3|262144||262144
tinfoil|deepseek-v4-1-flash|DeepSeek V4.1 Flash|1048576||384000
tinfoil|gemma4-31b|Gemma 4 31B IT|262144||32768
tinfoil|glm-5-3|GLM-5.3|1048576||131072
tinfoil|gpt-oss-120b||131072||131072
tinfoil|gpt-oss-safeguard-120b||131072||131072
tinfoil|inkling-2-small|Inkling 2 Small|524288||131072
tinfoil|kimi-k3-1-pro|Kimi K3.1 Pro|262144||262144
tinfoil|llama3-3-70b|Llama-3.3-70B-Instruct|131072||4096
tinfoil|nomic-embed-text|Nomic Embed Text v1.5|8192||768
toapis|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
toapis|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
toapis|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
togetherai|LiquidAI/LFM2-24B-A2B|LFM2-24B-A2B|32768||32768
togetherai|MiniMaxAI/MiniMax-M2.5|MiniMax-M2.5|204800||131072
togetherai|MiniMaxAI/MiniMax-M2.7|MiniMax-M2.7|196608||131072
togetherai|MiniMaxAI/MiniMax-M3|MiniMax-M3|524288||524288
togetherai|Qwen/Qwen2.5-7B-Instruct-Turbo|Qwen 2.5 7B Instruct Turbo|32768||32768
togetherai|Qwen/Qwen3-235B-A22B-Instruct-2507-tput|Qwen3 235B A22B Instruct 2507 FP8|262144||262144
togetherai|Qwen/Qwen3-Coder-480B-A35B-Instruct-FP8|Qwen3 Coder 480B A35B Instruct|262144||262144
togetherai|Qwen/Qwen3-Coder-Next-FP8|Qwen3 Coder Next FP8|262144||262144
togetherai|Qwen/Qwen3.5-397B-A17B|Qwen3.5 397B A17B|262144||130000
togetherai|Qwen/Qwen3.5-9B|Qwen3.5 9B|262144||65536
togetherai|Qwen/Qwen3.6-Plus|Qwen3.6 Plus|1000000||65536
togetherai|Qwen/Qwen3.7-Max|Qwen3.7 Max|1000000||131072
togetherai|deepseek-ai/DeepSeek-R1|DeepSeek-R1|163839||163839
togetherai|deepseek-ai/DeepSeek-V3|DeepSeek-V3|131072||131072
togetherai|deepseek-ai/DeepSeek-V3-1|DeepSeek V3.1|131072||131072
togetherai|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||384000
togetherai|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1048576||384000
togetherai|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
togetherai|essentialai/Rnj-1-Instruct|Rnj-1 Instruct|32768||32768
togetherai|meta-llama/Llama-3.3-70B-Instruct-Turbo|Llama 3.3 70B|131072||131072
togetherai|meta-models/Muse-Spark-Open-816B-A42B|Muse Spark Open|1048576||131072
togetherai|moonshotai/Kimi-K3|Kimi K3|1048576||1048576
togetherai|moonshotai/Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
togetherai|nvidia/NVIDIA-Nemotron-3.5-Super-VL|Nemotron 3.5 Super VL 120B A12B|262144||262144
togetherai|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra 550B A55B|512300||512300
togetherai|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
togetherai|reflection/Beam-1.0-501B-A23B|Beam 1.0 501B A23B|1048576||131072
togetherai|thinkingmachines/Inkling|Inkling|524288||131072
togetherai|zai-org/GLM-5|GLM-5|202752||131072
togetherai|zai-org/GLM-5.1|GLM-5.1|202752||131072
togetherai|zai-org/GLM-5.2|GLM-5.2|1048575||164000
togetherai|zai-org/GLM-5.3|GLM-5.3|1048575||262144
togetherai|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1048575||400000
tokengo|deepseek/deepseek-v3.1|DeepSeek-V3.1|131072||8192
tokengo|deepseek/deepseek-v3.2|DeepSeek V3.2|128000||64000
tokengo|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
tokengo|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
tokengo|minimax/minimax-m2.5|MiniMax-M2.5|204800||131072
tokengo|moonshotai/kimi-k2.6|Kimi K2.6|262144||262144
tokengo|moonshotai/kimi-k3|Kimi K3|1048576||1048576
tokengo|qwen/qwen3.5-397b-a17b|Qwen3.5 397B-A17B|262144||65536
tokengo|z-ai/glm-5|GLM-5|204800||131072
tokengo|z-ai/glm-5.1|GLM-5.1|200000||131072
tokengo|z-ai/glm-5.2|GLM-5.2|1000000||131072
tokengo|z-ai/glm-5.3|GLM-5.3|1000000||131072
tokengo|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
tokenify|deepseek/deepseek-v4-flash|DeepSeek V4 Flash 0731|1000000||384000
tokenify|deepseek/deepseek-v4-pro|DeepSeek V4 Pro 0813|1000000||384000
tokenify|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
tokenify|z-ai/glm-5.2|GLM-5.2|1000000||131072
tokenify|z-ai/glm-5.3-flash|GLM-5.3-Flash|1000000||131072
tokenlab|grok-4.20-non-reasoning|Grok 4.20 (Non-Reasoning)|1000000||30000
tokenrouter|z-ai/glm-5.3-free|GLM-5.3 (free)|1000000||131072
tokenwatt|qwen/qwen3-coder-30b-a3b-instruct|Qwen3-Coder 30B-A3B Instruct|131072||65536
trustedrouter|trustedrouter/auto|Auto|1000000||131072
trustedrouter|trustedrouter/cheap|Cheap|1000000||131072
trustedrouter|trustedrouter/e2e|End-to-End Encrypted|1000000||131072
trustedrouter|trustedrouter/fast|Fast|1000000||131072
trustedrouter|trustedrouter/synth|Synth|1000000||131072
trustedrouter|trustedrouter/synth-code|Synth Code|1000000||131072
trustedrouter|trustedrouter/zdr|Zero Data Retention|1000000||131072
trustedtokens|Qwen/Qwen3.6-35B-A3B-FP8|Qwen3.6 35B-A3B|262144||65536
trustedtokens|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||32768
trustedtokens|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1000000||384000
trustedtokens|google/diffusiongemma-26B-A4B-it|DiffusionGemma 26B A4B IT|262144||32768
trustedtokens|google/gemma-4-26B-A4B-it|Gemma 4 26B A4B IT|262144||32768
trustedtokens|nvidia/NVIDIA-Nemotron-3.5-Super-VL-120B-A12B|Nemotron 3.5 Super VL 120B A12B|262144||8192
trustedtokens|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
trustedtokens|zai-org/GLM-5.2|GLM-5.2|1000000||131072
trustedtokens|zai-org/GLM-5.3|GLM-5.3|230000||131072
trustedtokens|zai-org/GLM-5.3-Flash|GLM-5.3-Flash|1000000||131072
umans-ai|umans-coder|Umans Coder|1048576||393215
umans-ai|umans-deepseek-v4-flash-0731|DeepSeek V4 Flash|1048576||393215
umans-ai|umans-deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393215
umans-ai|umans-deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393215
umans-ai|umans-flash|Umans Flash|262144||32768
umans-ai|umans-glm-5.3|GLM 5.3|1048576||131071
umans-ai|umans-glm-5.3-flash|GLM 5.3 Flash|1048576||131071
umans-ai|umans-kimi-k3|Kimi K3.1 Pro|1048576||131071
umans-ai|umans-kimi-k3.1-pro|Kimi K3.1 Pro|1048576||131071
umans-ai-coding-plan|umans-coder|Umans Coder|1048576||393215
umans-ai-coding-plan|umans-deepseek-v4-flash-0731|DeepSeek V4 Flash|1048576||393215
umans-ai-coding-plan|umans-deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||393215
umans-ai-coding-plan|umans-deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||393215
umans-ai-coding-plan|umans-flash|Umans Flash|262144||32768
umans-ai-coding-plan|umans-glm-5.3|GLM 5.3|1048576||131071
umans-ai-coding-plan|umans-glm-5.3-flash|GLM 5.3 Flash|1048576||131071
umans-ai-coding-plan|umans-kimi-k3|Kimi K3.1 Pro|1048576||131071
umans-ai-coding-plan|umans-kimi-k3.1-pro|Kimi K3.1 Pro|1048576||131071
umans-ai-coding-plan|umans-qwen3.6-35b-a3b|Qwen3.6 35B A3B|262144||262144
unbiased|pareto|Pareto 26.10|1048576||131072
uncensuredai|deepseek-v4.1-flash-abliterated|DeepSeek V4.1 Flash Abliterated|1000000||131072
uncensuredai|glm-5.3-abliterated|GLM 5.3 Abliterated|1048576||131072
uncensuredai|glm-5.3-flash-abliterated|GLM 5.3 Flash Abliterated|1048576||131072
unorouter|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
unorouter|claude-opus-4-8|Claude Opus 4.8|1000000||128000
unorouter|claude-sonnet-5|Claude Sonnet 5|1000000||128000
unorouter|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
unorouter|deepseek-v4-flash:free|DeepSeek V4 Flash|1000000||384000
unorouter|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
unorouter|deepseek-v4-pro:free|DeepSeek V4 Pro|1000000||384000
unorouter|gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
unorouter|gemma-4-31b-it:free|Gemma 4 31B IT|262144||32768
unorouter|glm-4.5-flash:free|GLM-4.5-Flash|131072||98304
unorouter|glm-5.2|GLM-5.2|1000000||131072
unorouter|glm-5.2:free|GLM-5.2|1000000||131072
unorouter|gpt-5.2|GPT-5.2|400000|272000|128000
unorouter|gpt-5.4|GPT-5.4|1050000|922000|128000
unorouter|gpt-5.4:free|GPT-5.4|1050000|922000|128000
unorouter|gpt-5.5|GPT-5.5|1050000|922000|128000
unorouter|gpt-5.5:free|GPT-5.5|1050000|922000|128000
unorouter|kimi-k2.6|Kimi K2.6|262144||262144
unorouter|minimax-m2.7|MiniMax-M2.7|204800||131072
unorouter|minimax-m2.7:free|MiniMax-M2.7|204800||131072
unorouter|nemotron-3-ultra-550b-a55b:free|Nemotron 3 Ultra 550B A55B|1000000||128000
unorouter|qwen3.5-397b-a17b:free|Qwen3.5 397B-A17B|262144||65536
unorouter|step-3.7-flash:free|Step 3.7 Flash|256000|256000|256000
unrestricted|deepseek-v4.1-flash-uncensored|DeepSeek V4.1 Flash 1017 Uncensored|1048576||65536
unrestricted|glm-5.3-flash-uncensored|GLM-5.3 Flash Uncensored|1048576||32768
unrestricted|mimo-v2.6-flash-uncensored|MiMo V2.6 Flash Uncensored|1048576||65536
unrestricted|qwen3.8-27b-uncensored|Qwen3.8 27B Uncensored|262144||32768
uplinkswitch|gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1048576||65536
uplinkswitch|gemini-3.8-flash|Gemini 3.8 Flash|1048576||65536
uplinkswitch|gemini-4-argon|Gemini 4 Argon|1048576||65536
uplinkswitch|glm-5.3|GLM-5.3|1000000||131072
uplinkswitch|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
uplinkswitch|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
uplinkswitch|gpt-5.5|GPT-5.5|1050000|922000|128000
uplinkswitch|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
uplinkswitch|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
uplinkswitch|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
uplinkswitch|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
uplinkswitch|kimi-k3|Kimi K3|1048576||1048576
upstage|solar-mini||32768||4096
upstage|solar-mini4|Solar Mini 4|524288||131072
upstage|solar-pro2||65536||8192
upstage|solar-pro3||131072||8192
upstage|solar-pro4|Solar Pro 4|524288||131072
vancine|MiniMax-M3||1048576||512000
vancine|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
vancine|glm-5.3|GLM-5.3|1000000||131072
vancine|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
vancine|hy4-preview|Hy4 preview|1024000||64000
vancine|kimi-k3|Kimi K3|1048576||1048576
vancine|qwen3.8-flash|Qwen3.8 Flash|1000000||131072
vancine|qwen3.8-max|Qwen3.8 Max|1000000||131072
venice|abliteration-abliterated-model-large-flash|Abliterated Large Flash|1000000||131072
venice|abliteration-abliterated-model-large-v2|Abliterated Large V2|1000000||32768
venice|aion-labs-aion-3-0|Aion 3.0|128000||32768
venice|aion-labs-aion-3-0-mini|Aion 3.0 Mini|128000||32768
venice|aion-labs-aion-3-5|Aion 3.5|262144||32768
venice|aion-labs-aion-3-5-mini|Aion 3.5 Mini|262144||32768
venice|claude-fable-5|Claude Fable 5|1000000||128000
venice|claude-fable-5-1|Claude Fable 5.1|1000000||128000
venice|claude-fable-5-2|Claude Fable 5.2|1000000||128000
venice|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
venice|claude-opus-4-5|Claude Opus 4.5|198000||32768
venice|claude-opus-4-6|Claude Opus 4.6|1000000||128000
venice|claude-opus-4-7|Claude Opus 4.7|1000000||128000
venice|claude-opus-4-8|Claude Opus 4.8|1000000||128000
venice|claude-opus-5|Claude Opus 5|1000000||128000
venice|claude-opus-5-5|Claude Opus 5.5|1000000||128000
venice|claude-opus-5-5-fast|Claude Opus 5.5 Fast|1000000||128000
venice|claude-opus-5-fast|Claude Opus 5 Fast|1000000||128000
venice|claude-sonnet-4-6|Claude Sonnet 4.6|1000000||64000
venice|claude-sonnet-5|Claude Sonnet 5|1000000||64000
venice|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
venice|deepseek-v3.2|DeepSeek V3.2|160000||32768
venice|deepseek-v4-1-flash|DeepSeek V4.1 Flash|1000000||262144
venice|deepseek-v4-1-flash-1017|DeepSeek v4.1 Flash (1017)|1000000||262144
venice|deepseek-v4-1-flash-1017-ultrafast|DeepSeek V4.1 Flash 1017 Ultrafast|1000000||131072
venice|deepseek-v4-1-flash-1017-uncensored|DeepSeek V4.1 Flash 1017 Uncensored|1000000||131072
venice|deepseek-v4-1-flash-uncensored|DeepSeek V4.1 Flash Uncensored|1000000||131072
venice|deepseek-v4-flash|DeepSeek V4 Flash 0423|1000000||262144
venice|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||262144
venice|deepseek-v4-flash-0731-fast|DeepSeek V4 Flash 0731 Fast|1000000||32768
venice|deepseek-v4-pro|DeepSeek V4 Pro|1000000||262144
venice|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||262144
venice|gemini-3-1-pro-preview|Gemini 3.1 Pro Preview|1000000||32768
venice|gemini-3-5-flash|Gemini 3.5 Flash|1000000||65536
venice|gemini-3-5-flash-lite|Gemini 3.5 Flash-Lite|1000000||65536
venice|gemini-3-6-flash|Gemini 3.6 Flash|1000000||65536
venice|gemini-3-7-flash|Gemini 3.7 Flash|1000000||65536
venice|gemini-3-8-flash|Gemini 3.8 Flash|1000000||65536
venice|gemini-3-flash-preview|Gemini 3 Flash Preview|256000||65536
venice|gemini-4-argon|Gemini 4 Argon|1000000||65536
venice|gemini-4-carbon|Gemini 4 Carbon|1000000||65536
venice|gemini-4-hydrogen|Gemini 4 Hydrogen|1000000||65536
venice|gemma-4-uncensored|Gemma 4 Uncensored|256000||8192
venice|glm-5-3-flash-uncensored|GLM 5.3 Flash Uncensored|1048576||131072
venice|google-gemma-3-27b-it|Google Gemma 3 27B Instruct|198000||16384
venice|google-gemma-4-26b-a4b-it|Google Gemma 4 26B A4B Instruct|256000||16384
venice|google-gemma-4-31b-it|Google Gemma 4 31B Instruct|256000||16384
venice|grok-4-20|Grok 4.20|2000000||128000
venice|grok-4-20-multi-agent|Grok 4.20 Multi-Agent|2000000||128000
venice|grok-4-3|Grok 4.3|1000000||32000
venice|grok-4-5|Grok 4.5|500000||32000
venice|grok-4-6|Grok 4.6|500000||200000
venice|grok-4-7|Grok 4.7|500000||200000
venice|grok-build-0-1|Grok Build 0.1|256000||65536
venice|hy4-preview|Hy4 Preview|1048576||64000
venice|kimi-k2-5|Kimi K2.5|256000||65536
venice|kimi-k2-6|Kimi K2.6|256000||65536
venice|kimi-k2-7-code|Kimi K2.7 Code|256000||65536
venice|kimi-k3|Kimi K3|1000000||131072
venice|kimi-k3-1-pro|Kimi K3.1 Pro|1000000||131072
venice|kimi-k3-1-pro-highspeed|Kimi K3.1 Pro Highspeed|1000000||131072
venice|kimi-k3-fast-api|Kimi K3 Fast|1000000||131072
venice|llama-3.2-3b|Llama 3.2 3B|128000||4096
venice|llama-3.3-70b|Llama 3.3 70B|128000||4096
venice|minimax-m25|MiniMax M2.5|198000||32768
venice|minimax-m27|MiniMax M2.7|198000||32768
venice|minimax-m3-1-flash|MiniMax M3.1 Flash|1000000||131072
venice|minimax-m3-preview|MiniMax M3 Preview|524288||131072
venice|mistral-small-3-2-24b-instruct|Mistral Small 3.2 24B Instruct|256000||16384
venice|muse-spark-open|Muse Spark Open|1048576||131072
venice|muse-wonder|Muse Wonder|1048576||131072
venice|nvidia-nemotron-3-5-super-vl-120b-a12b|NVIDIA Nemotron 3.5 Super VL 120B|262144||102400
venice|nvidia-nemotron-3-nano-30b-a3b|NVIDIA Nemotron 3 Nano 30B|128000||16384
venice|nvidia-nemotron-3-ultra-550b-a55b|NVIDIA Nemotron 3 Ultra|256000||32768
venice|olafangensan-glm-4.7-flash-heretic|GLM 4.7 Flash Heretic|200000||24000
venice|openai-gpt-4o-2024-11-20|GPT-4o|128000||16384
venice|openai-gpt-4o-mini-2024-07-18|GPT-4o Mini|128000||16384
venice|openai-gpt-52|GPT-5.2|256000||65536
venice|openai-gpt-53-codex|GPT-5.3 Codex|400000|272000|128000
venice|openai-gpt-54|GPT-5.4|1000000|922000|131072
venice|openai-gpt-54-mini|GPT-5.4 Mini|400000|272000|128000
venice|openai-gpt-54-pro|GPT-5.4 Pro|1000000|922000|128000
venice|openai-gpt-55|GPT-5.5|1000000|922000|131072
venice|openai-gpt-55-pro|GPT-5.5 Pro|1000000|922000|128000
venice|openai-gpt-56-luna|GPT-5.6 Luna|1000000||128000
venice|openai-gpt-56-luna-pro|GPT-5.6 Luna Pro|1000000||128000
venice|openai-gpt-56-sol|GPT-5.6 Sol|1000000||128000
venice|openai-gpt-56-sol-pro|GPT-5.6 Sol Pro|1000000||128000
venice|openai-gpt-56-terra|GPT-5.6 Terra|1000000||128000
venice|openai-gpt-56-terra-pro|GPT-5.6 Terra Pro|1000000||128000
venice|openai-gpt-6-astra|GPT-6 Astra|1050000|922000|128000
venice|openai-gpt-6-astra-pro|GPT-6 Astra Pro|1050000|922000|128000
venice|openai-gpt-6-luna|GPT-6 Luna|1050000|922000|128000
venice|openai-gpt-6-sol|GPT-6 Sol|1050000|922000|128000
venice|openai-gpt-61-sol|GPT-6.1 Sol|1050000|922000|128000
venice|openai-gpt-61-sol-ultrafast|GPT-6.1 Sol Ultrafast|1050000|922000|128000
venice|openai-gpt-61-terra|GPT-6.1 Terra|1050000|922000|128000
venice|openai-gpt-oss-120b|OpenAI GPT OSS 120B|128000||16384
venice|pareto|Pareto|1000000||32768
venice|qwen-3-6-plus|Qwen 3.6 Plus Uncensored|1000000||65536
venice|qwen-3-7-max|Qwen 3.7 Max|1000000||65536
venice|qwen-3-7-plus|Qwen 3.7 Plus|1000000||65536
venice|qwen-3-8-2-4t-a95b|Qwen 3.8 2.4T|262144||65536
venice|qwen-3-8-27b|Qwen 3.8 27B|262144||65536
venice|qwen-3-8-flash|Qwen 3.8 Flash|1000000||131072
venice|qwen-3-8-max|Qwen 3.8 Max|1000000||131072
venice|qwen-4-max|Qwen 4 Max|1000000||393216
venice|qwen3-235b-a22b-instruct-2507|Qwen 3 235B A22B Instruct 2507|128000||16384
venice|qwen3-235b-a22b-thinking-2507|Qwen 3 235B A22B Thinking 2507|128000||16384
venice|qwen3-5-35b-a3b|Qwen 3.5 35B A3B|256000||16384
venice|qwen3-5-397b-a17b|Qwen 3.5 397B|128000||32768
venice|qwen3-6-27b|Qwen 3.6 27B|256000||65536
venice|qwen3-6-35b-a3b|Qwen 3.6 35B A3B|256000||65536
venice|qwen3-coder-480b-a35b-instruct-turbo|Qwen 3 Coder 480B Turbo|256000||65536
venice|qwen3-next-80b|Qwen 3 Next 80b|256000||16384
venice|qwen3-vl-235b-a22b|Qwen3 VL 235B|128000||16384
venice|seed-2-1-turbo|Seed 2.1 Turbo|256000||65536
venice|venice-uncensored-1-2|Venice Uncensored 1.2|128000||8192
venice|venice-uncensored-role-play|Venice Role Play Uncensored|128000||4096
venice|xiaomi-mimo-v2-5|MiMo-V2.5|1000000||65536
venice|xiaomi-mimo-v2-6-flash|MiMo-V2.6-Flash|1000000||131072
venice|z-ai-glm-5-3|GLM 5.3|1000000||131072
venice|z-ai-glm-5-3-flash|GLM 5.3 Flash|1048576||131072
venice|z-ai-glm-5-turbo|GLM 5 Turbo|200000||32768
venice|z-ai-glm-5v-turbo|GLM 5V Turbo|200000||32768
venice|zai-org-glm-4.6|GLM 4.6|198000||16384
venice|zai-org-glm-4.7|GLM 4.7|198000||16384
venice|zai-org-glm-5|GLM 5|198000||32000
venice|zai-org-glm-5-1|GLM 5.1|200000||80000
venice|zai-org-glm-5-2|GLM 5.2|1000000||131072
vercel|alibaba/qwen-3-14b|Qwen3-14B|40960||16384
vercel|alibaba/qwen-3-235b|Qwen3 235B A22B Instruct 2507|262144||16384
vercel|alibaba/qwen-3-30b|Qwen3-30B-A3B|40960||16384
vercel|alibaba/qwen-3-32b|Qwen 3.32B|128000||8192
vercel|alibaba/qwen3-coder|Qwen3 Coder 480B A35B Instruct|262144||32768
vercel|alibaba/qwen3-coder-30b-a3b|Qwen 3 Coder 30B A3B Instruct|262144||8192
vercel|alibaba/qwen3-coder-next|Qwen3 Coder Next|256000||256000
vercel|alibaba/qwen3-embedding-0.6b|Qwen3 Embedding 0.6B|32768||
vercel|alibaba/qwen3-embedding-4b|Qwen3 Embedding 4B|32768||
vercel|alibaba/qwen3-embedding-8b|Qwen3 Embedding 8B|32768||
vercel|alibaba/qwen3-max-thinking|Qwen 3 Max Thinking|256000||65536
vercel|alibaba/qwen3-next-80b-a3b-instruct|Qwen3 Next 80B A3B Instruct|262114||262114
vercel|alibaba/qwen3-next-80b-a3b-thinking|Qwen3 Next 80B A3B Thinking|262144||262144
vercel|alibaba/qwen3-vl-instruct|Qwen3 VL Instruct|262144||262144
vercel|alibaba/qwen3.5-flash|Qwen 3.5 Flash|1000000||64000
vercel|alibaba/qwen3.5-plus|Qwen 3.5 Plus|1000000||64000
vercel|alibaba/qwen3.6-27b|Qwen 3.6 27B|256000||65536
vercel|alibaba/qwen3.6-35b-a3b|Qwen 3.6 35B A3B|262144||65536
vercel|alibaba/qwen3.6-plus|Qwen 3.6 Plus|1000000||64000
vercel|alibaba/qwen3.7-flash|Qwen 3.7 Flash|991000||64000
vercel|alibaba/qwen3.7-max|Qwen 3.7 Max|991000||64000
vercel|alibaba/qwen3.7-plus|Qwen 3.7 Plus|1000000||64000
vercel|alibaba/qwen3.8-2.4t-a95b|Qwen3.8 2.4T A95B|262144||131072
vercel|alibaba/qwen3.8-27b|Qwen3.8 27B|262144||262144
vercel|alibaba/qwen3.8-flash|Qwen 3.8 Flash|991000||128000
vercel|alibaba/qwen3.8-max|Qwen 3.8 Max|1000000||128000
vercel|alibaba/qwen3.8-max-0902|Qwen3.8 Max 0902|991000||128000
vercel|alibaba/qwen3.8-max-prime|Qwen 3.8 Max Prime|1000000||131072
vercel|alibaba/qwen3.8-omni-flash|Qwen 3.8 Omni Flash|1000000||131072
vercel|alibaba/qwen4-max|Qwen 4 Max|1000000||384000
vercel|amazon/nova-2-lite|Nova 2 Lite|1000000||65535
vercel|amazon/nova-lite|Nova Lite|300000||10000
vercel|amazon/nova-micro|Nova Micro|128000||10000
vercel|amazon/nova-pro|Nova Pro|300000||10000
vercel|amazon/titan-embed-text-v2|Titan Text Embeddings V2|8192||
vercel|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
vercel|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
vercel|anthropic/claude-fable-5.2|Claude Fable 5.2|1000000||128000
vercel|anthropic/claude-fable-5.2-fast|Claude Fable 5.2 (Fast)|1000000||128000
vercel|anthropic/claude-haiku-4.5|Claude Haiku 4.5|200000||64000
vercel|anthropic/claude-haiku-5.5|Claude Haiku 5.5|1000000||128000
vercel|anthropic/claude-opus-4.5|Claude Opus 4.5|200000||64000
vercel|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
vercel|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
vercel|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
vercel|anthropic/claude-opus-4.8-fast|Claude Opus 4.8 (Fast)|1000000||128000
vercel|anthropic/claude-opus-5|Claude Opus 5|1000000||128000
vercel|anthropic/claude-opus-5-fast|Claude Opus 5 (Fast)|1000000||128000
vercel|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
vercel|anthropic/claude-opus-5.5-fast|Claude Opus 5.5 (Fast)|1000000||128000
vercel|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5|1000000||64000
vercel|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||128000
vercel|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||128000
vercel|anthropic/claude-sonnet-5.5|Claude Sonnet 5.5|1000000||128000
vercel|bfl/flux-2-max|FLUX.2 [max]|67300||67300
vercel|bfl/flux-2-pro|FLUX.2 [pro]|67300||67300
vercel|bfl/flux-kontext-max|FLUX.1 Kontext Max|512||
vercel|bfl/flux-kontext-pro|FLUX.1 Kontext Pro|512||
vercel|bfl/flux-pro-1.0-fill|FLUX.1 Fill [pro]|512||
vercel|bfl/flux-pro-1.1|FLUX1.1 [pro]|512||
vercel|bfl/flux-pro-1.1-ultra|FLUX1.1 [pro] Ultra|512||
vercel|bytedance/seed-2.1-turbo|Seed 2.1 Turbo|262144||262144
vercel|callstack/apex|Apex|262144||131072
vercel|cohere/command-a|Command A|256000||8000
vercel|cohere/embed-v4.0|Embed v4.0|128000||1536
vercel|cohere/embed-v5.0-fast|Embed 5 Fast|128000||2048
vercel|cohere/embed-v5.0-pro|Embed 5 Pro|128000||2048
vercel|cohere/rerank-v3.5|Cohere Rerank 3.5|4096||
vercel|cohere/rerank-v4-fast|Cohere Rerank 4 Fast|32000||
vercel|cohere/rerank-v4-pro|Cohere Rerank 4 Pro|32000||
vercel|cohere/rerank-v5-fast|Cohere Rerank 5 Fast|32768||
vercel|cohere/rerank-v5-pro|Cohere Rerank 5 Pro|32768||
vercel|deepseek/deepseek-r1|DeepSeek-R1|128000||32768
vercel|deepseek/deepseek-v3.1|DeepSeek-V3.1|163840||128000
vercel|deepseek/deepseek-v3.2|DeepSeek V3.2|128000||8000
vercel|deepseek/deepseek-v3.2-thinking|DeepSeek V3.2 Thinking|128000||8000
vercel|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
vercel|deepseek/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||384000
vercel|deepseek/deepseek-v4-flash-vision-exp|DeepSeek V4 Flash Vision Exp|1048576||1048576
vercel|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1048600||1048600
vercel|deepseek/deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
vercel|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||1048576
vercel|deepseek/deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||262144
vercel|deepseek/deepseek-v4.1-flash-1017-fast|DeepSeek V4.1 Flash 1017 Fast|1048576||262144
vercel|deepseek/deepseek-v4.1-flash-1017-ultrafast|DeepSeek V4.1 Flash 1017 Ultrafast|1048576||1048576
vercel|deepseek/deepseek-v4.1-flash-fast|DeepSeek V4.1 Flash Fast|1048576||32768
vercel|elorian/glimpse|Glimpse|220000||4096
vercel|fireworks/ember-1|Ember-1|1048576||1048576
vercel|google/gemini-2.5-flash|Gemini 2.5 Flash|1000000||65535
vercel|google/gemini-2.5-flash-image|Nano Banana (Gemini 2.5 Flash Image)|32768||32768
vercel|google/gemini-2.5-flash-lite|Gemini 2.5 Flash Lite|1048576||65535
vercel|google/gemini-2.5-pro|Gemini 2.5 Pro|1048576||65535
vercel|google/gemini-3-flash|Gemini 3 Flash|1000000||65000
vercel|google/gemini-3-pro-image|Nano Banana Pro|65536||32768
vercel|google/gemini-3.1-flash-image|Nano Banana 2|131072||32768
vercel|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1000000||65000
vercel|google/gemini-3.1-flash-lite-image|Gemini 3.1 Flash Lite Image (Nano Banana 2 Lite)|65536||4096
vercel|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1000000||64000
vercel|google/gemini-3.5-flash|Gemini 3.5 Flash|1000000||64000
vercel|google/gemini-3.5-flash-lite|Gemini 3.5 Flash Lite|1000000||65000
vercel|google/gemini-3.5-transcribe|Gemini 3.5 Transcribe|98304||32768
vercel|google/gemini-3.6-flash|Gemini 3.6 Flash|1000000||64000
vercel|google/gemini-3.7-flash|Gemini 3.7 Flash|1000000||65535
vercel|google/gemini-3.8-flash|Gemini 3.8 Flash|1000000||65535
vercel|google/gemini-3.8-flash-lite-tts|Gemini 3.8 Flash-Lite TTS|8192||16384
vercel|google/gemini-3.8-flash-tts|Gemini 3.8 Flash TTS|8192||16384
vercel|google/gemini-3.8-live|Gemini 3.8 Live|131072||65536
vercel|google/gemini-3.8-live-extended-thinking|Gemini 3.8 Live Extended Thinking|131072||65536
vercel|google/gemini-4-argon|Gemini 4 Argon|1000000||1000000
vercel|google/gemini-4-carbon|Gemini 4 Carbon|1000000||1000000
vercel|google/gemini-4-hydrogen|Gemini 4 Hydrogen|1000000||1000000
vercel|google/gemini-embedding-001|Gemini Embedding 001|2048||1
vercel|google/gemini-embedding-2|Gemini Embedding 2|8192||3072
vercel|google/gemini-nano-banana-2.1|Gemini Nano Banana 2.1|131072||32768
vercel|google/gemini-omni-1.2-flash|Gemini Omni 1.2 Flash|131072||260640
vercel|google/gemini-omni-flash-preview|Gemini Omni Flash Preview|1000000||57920
vercel|google/gemma-4-26b-a4b-it|Gemma 4 26B A4B IT|262144||131072
vercel|google/gemma-4-31b-it|Gemma 4 31B IT|262144||131072
vercel|google/text-embedding-005|Text Embedding 005|2048||
vercel|google/text-multilingual-embedding-002|Text Multilingual Embedding 002|2048||
vercel|google/veo-3.1-fast-generate-001|Veo 3.1 Fast Generate|1024||
vercel|google/veo-3.1-generate-001|Veo 3.1|1024||
vercel|google/veo-3.1-lite-generate-001|Veo 3.1 Lite Generate|1024||
vercel|humansand/ampersand-v0.1|Ampersand v0.1|1000000||32768
vercel|inception/mercury-3|Mercury 3|1000000||131072
vercel|inclusionai/ling-3.0-flash|Ling 3.0 Flash|256000||32000
vercel|inclusionai/ling-3.0-flash-fin|Ling 3.0 Flash Fin|256000||32000
vercel|inclusionai/ling-3.0-flash-sante|Ling 3.0 Flash Sante|256000||32000
vercel|inclusionai/ling-3.0-flash-vl|Ling 3.0 Flash VL|256000||32000
vercel|inclusionai/ling-3.1-flash|Ling 3.1 Flash|262144||32768
vercel|inclusionai/ling-3.1-flash-1019|Ling 3.1 Flash 1019|1000000||262144
vercel|inference-net/schematron-v2-small|Schematron V2 Small|128000||4096
vercel|inference-net/schematron-v2-turbo|Schematron V2 Turbo|128000||8192
vercel|interfaze/interfaze-beta|Interfaze Beta|1000000||32000
vercel|liquid/lfm2.5-24b-a2b|LFM2.5-24B-A2B|128000||8200
vercel|meituan/longcat-2.5|LongCat 2.5|1048576||131072
vercel|meta/llama-3.1-70b|Llama 3.1 70B Instruct|128000||8192
vercel|meta/llama-3.1-8b|Llama 3.1 8B Instruct|128000||8192
vercel|meta/llama-3.3-70b|Llama-3.3-70B-Instruct|128000||8192
vercel|meta/llama-4-maverick|Llama-4-Maverick-17B-128E-Instruct-FP8|128000||8192
vercel|meta/llama-4-scout|Llama-4-Scout-17B-16E-Instruct-FP8|128000||8192
vercel|meta/muse-ember|Muse Ember|1048576||1048576
vercel|meta/muse-glimmer-30b|Muse Glimmer 30B|131072||131072
vercel|meta/muse-spark-1.1|Muse Spark 1.1|1048576||1048576
vercel|meta/muse-spark-1.2|Muse Spark 1.2|1048576||1048576
vercel|meta/muse-spark-1.2-contributor|Muse Spark 1.2 Contributor|1048576||1048576
vercel|meta/muse-spark-1.3|Muse Spark 1.3|1048576||1048576
vercel|meta/muse-spark-1.3-contributor|Muse Spark 1.3 Contributor|1048576||1048576
vercel|meta/muse-spark-open|Muse Spark Open|1048576||1048576
vercel|meta/muse-wonder-1.0|Muse Wonder|1048576||1048576
vercel|minimax/minimax-m2|MiniMax M2|205000||196608
vercel|minimax/minimax-m2.1|MiniMax M2.1|204800||131072
vercel|minimax/minimax-m2.1-lightning|MiniMax M2.1 Lightning|204800||131072
vercel|minimax/minimax-m2.5|MiniMax M2.5|204800||131000
vercel|minimax/minimax-m2.5-highspeed|MiniMax M2.5 High Speed|204800||131000
vercel|minimax/minimax-m2.7|Minimax M2.7|204800||131000
vercel|minimax/minimax-m2.7-highspeed|MiniMax M2.7 High Speed|204800||131100
vercel|minimax/minimax-m3|MiniMax M3|1000000||1000000
vercel|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||524288
vercel|mistral/codestral|Codestral (latest)|128000||4000
vercel|mistral/codestral-embed|Codestral Embed|8192||3072
vercel|mistral/ministral-14b|Ministral 14B|262144||256000
vercel|mistral/ministral-3b|Ministral 3B (latest)|131072||4000
vercel|mistral/ministral-8b|Ministral 8B (latest)|262144||4000
vercel|mistral/mistral-embed|Mistral Embed|8000||3072
vercel|mistral/mistral-large-3|Mistral Large 3|262144||256000
vercel|mistral/mistral-large-4|Mistral Large 4|1048576||262144
vercel|mistral/mistral-medium-3.5|Mistral Medium Latest|262144||256000
vercel|mistral/mistral-nemo|Mistral Nemo|131072||131072
vercel|mistral/mistral-small|Mistral Small (latest)|262144||4000
vercel|mixedbread/toast-1|Toast 1|131000||4000
vercel|moonshotai/kimi-k2|Kimi K2 Instruct|131072||131072
vercel|moonshotai/kimi-k2.5|Kimi K2.5|256000||256000
vercel|moonshotai/kimi-k2.6|Kimi K2.6|262000||262000
vercel|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|256000||32768
vercel|moonshotai/kimi-k2.7-code-highspeed|Kimi K2.7 Code High Speed|262144||32768
vercel|moonshotai/kimi-k3|Kimi K3|1000000||131072
vercel|moonshotai/kimi-k3-fast|Kimi K3 Fast|1000000||1000000
vercel|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1000000||262144
vercel|moonshotai/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
vercel|morph/morph-v3-fast|Morph V3 Fast|262144||131072
vercel|morph/morph-v3-large|Morph V3 Large|262144||131072
vercel|nvidia/nemotron-3-super-120b-a12b|NVIDIA Nemotron 3 Super 120B A12B|256000||32000
vercel|nvidia/nemotron-3-ultra-550b-a55b|Nemotron 3 Ultra|1000000||65000
vercel|nvidia/nemotron-3.5-lightning|Nemotron 3.5 Lightning 30B|262144||131072
vercel|nvidia/nemotron-3.5-lightning-free|Nemotron 3.5 Lightning Free|1000000||65000
vercel|nvidia/nemotron-3.5-super-vl|NVIDIA Nemotron 3.5 Super VL|1048576||1048576
vercel|nvidia/nemotron-nano-12b-v2-vl|Nvidia Nemotron Nano 12B V2 VL|131072||131072
vercel|nvidia/nemotron-nano-9b-v2|Nvidia Nemotron Nano 9B V2|131072||131072
vercel|openai/gpt-4.1|GPT-4.1|1047576|1014808|32768
vercel|openai/gpt-4.1-fast|GPT-4.1 Fast|1047576|1014808|32768
vercel|openai/gpt-4.1-mini|GPT-4.1 mini|1047576|1014808|32768
vercel|openai/gpt-4.1-mini-fast|GPT-4.1 mini (Fast)|1047576|1014808|32768
vercel|openai/gpt-4.1-nano|GPT-4.1 nano|1047576|1014808|32768
vercel|openai/gpt-4.1-nano-fast|GPT-4.1 nano Fast|1047576|1014808|32768
vercel|openai/gpt-4o|GPT-4o|128000|111616|16384
vercel|openai/gpt-4o-fast|GPT-4o Fast|128000|111616|16384
vercel|openai/gpt-4o-mini|GPT-4o mini|128000|111616|16384
vercel|openai/gpt-4o-mini-fast|GPT-4o mini Fast|128000|111616|16384
vercel|openai/gpt-4o-mini-transcribe|GPT-4o mini Transcribe|16000||2000
vercel|openai/gpt-4o-transcribe|GPT-4o Transcribe|16000||2000
vercel|openai/gpt-5|GPT-5|400000|272000|128000
vercel|openai/gpt-5-codex|GPT-5-Codex|400000|272000|128000
vercel|openai/gpt-5-fast|GPT-5 Fast|400000|272000|128000
vercel|openai/gpt-5-flex|GPT-5 Flex|400000|272000|128000
vercel|openai/gpt-5-mini|GPT-5 Mini|400000|272000|128000
vercel|openai/gpt-5-mini-fast|GPT-5 mini (Fast)|400000|272000|128000
vercel|openai/gpt-5-mini-flex|GPT-5 Mini Flex|400000|272000|128000
vercel|openai/gpt-5-nano|GPT-5 Nano|400000|272000|128000
vercel|openai/gpt-5-nano-flex|GPT-5 Nano Flex|400000|272000|128000
vercel|openai/gpt-5-pro|GPT-5 pro|400000|128000|272000
vercel|openai/gpt-5.1-codex|GPT-5.1-Codex|400000|272000|128000
vercel|openai/gpt-5.1-codex-max|GPT 5.1 Codex Max|400000|272000|128000
vercel|openai/gpt-5.1-codex-mini|GPT-5.1 Codex mini|400000|272000|128000
vercel|openai/gpt-5.1-thinking|GPT 5.1 Thinking|400000|272000|128000
vercel|openai/gpt-5.1-thinking-fast|GPT 5.1 Thinking (Fast)|400000|272000|128000
vercel|openai/gpt-5.2|GPT-5.2|400000|272000|128000
vercel|openai/gpt-5.2-codex|GPT-5.2-Codex|400000|272000|128000
vercel|openai/gpt-5.2-fast|GPT 5.2 (Fast)|400000|272000|128000
vercel|openai/gpt-5.2-pro|GPT 5.2|400000|272000|128000
vercel|openai/gpt-5.3-codex|GPT 5.3 Codex|400000|272000|128000
vercel|openai/gpt-5.3-codex-fast|GPT 5.3 Codex (Fast)|400000|272000|128000
vercel|openai/gpt-5.4|GPT 5.4|1050000|922000|128000
vercel|openai/gpt-5.4-fast|GPT 5.4 (Fast)|1050000|922000|128000
vercel|openai/gpt-5.4-mini|GPT 5.4 Mini|400000|272000|128000
vercel|openai/gpt-5.4-mini-fast|GPT 5.4 Mini (Fast)|400000|272000|128000
vercel|openai/gpt-5.4-nano|GPT 5.4 Nano|400000|272000|128000
vercel|openai/gpt-5.4-pro|GPT 5.4 Pro|1050000|922000|128000
vercel|openai/gpt-5.5|GPT 5.5|1000000|872000|128000
vercel|openai/gpt-5.5-fast|GPT 5.5 (Fast)|1000000|872000|128000
vercel|openai/gpt-5.5-pro|GPT 5.5 Pro|1000000|872000|128000
vercel|openai/gpt-5.6-luna|GPT 5.6 Luna|1050000|922000|128000
vercel|openai/gpt-5.6-luna-fast|GPT 5.6 Luna (Fast)|1050000|922000|128000
vercel|openai/gpt-5.6-sol|GPT 5.6 Sol|1050000|922000|128000
vercel|openai/gpt-5.6-sol-fast|GPT 5.6 Sol (Fast)|1050000|922000|128000
vercel|openai/gpt-5.6-terra|GPT 5.6 Terra|1050000|922000|128000
vercel|openai/gpt-5.6-terra-fast|GPT 5.6 Terra (Fast)|1050000|922000|128000
vercel|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
vercel|openai/gpt-6-astra-fast|GPT-6 Astra (Fast)|1050000|922000|128000
vercel|openai/gpt-6-luna|GPT-6 Luna|1050000|922000|128000
vercel|openai/gpt-6-luna-fast|GPT-6 Luna (Fast)|1050000|922000|128000
vercel|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
vercel|openai/gpt-6-sol-fast|GPT-6 Sol (Fast)|1050000|922000|128000
vercel|openai/gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
vercel|openai/gpt-6.1-sol-fast|GPT-6.1 Sol (Fast)|1050000|922000|128000
vercel|openai/gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
vercel|openai/gpt-6.1-terra-fast|GPT-6.1 Terra (Fast)|1050000|922000|128000
vercel|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
vercel|openai/gpt-oss-20b|GPT OSS 20B|131072|122880|8192
vercel|openai/gpt-oss-safeguard-120b|GPT OSS Safeguard 120B|128000|112000|16000
vercel|openai/gpt-oss-safeguard-20b|gpt-oss-safeguard-20b|128000|112000|16000
vercel|openai/gpt-realtime-1.5|GPT-Realtime-1.5|32000||4096
vercel|openai/gpt-realtime-2|gpt-realtime-2|128000||32000
vercel|openai/gpt-realtime-2.1|gpt-realtime-2.1|128000|96000|32000
vercel|openai/gpt-realtime-mini|GPT-Realtime mini|32000||4096
vercel|openai/gpt-realtime-whisper|gpt-realtime-whisper|16000||2000
vercel|openai/o1|o1|200000|100000|100000
vercel|openai/o3|o3|200000|100000|100000
vercel|openai/o3-fast|o3 (Fast)|200000|100000|100000
vercel|openai/o3-flex|o3 Flex|200000|100000|100000
vercel|openai/o3-mini|o3-mini|200000|100000|100000
vercel|openai/o3-pro|o3 Pro|200000|100000|100000
vercel|openai/o4-mini|o4-mini|200000|100000|100000
vercel|openai/o4-mini-fast|o4-mini Fast|200000|100000|100000
vercel|openai/o4-mini-flex|o4-mini Flex|200000|100000|100000
vercel|openai/text-embedding-3-large|text-embedding-3-large|8192||
vercel|openai/text-embedding-3-small|text-embedding-3-small|8192||
vercel|openai/text-embedding-ada-002|text-embedding-ada-002|8192||
vercel|paperinstruments/ultramarine-1-flash|Ultramarine 1 Flash|1048576||131000
vercel|particle/particle-1|Particle-1|1048576||131072
vercel|perplexity/pplx-embed-v1-0.6b|Embed v1 0.6b|32000||
vercel|perplexity/pplx-embed-v1-4b|Embed v1 4b|32000||
vercel|perplexity/sonar|Sonar|127000||8000
vercel|quiverai/arrow-2|Arrow 2|131072||65536
vercel|quiverai/arrow-2-telos|Arrow 2 Telos|131072||65536
vercel|recraft/recraft-v2|Recraft V2|512||
vercel|recraft/recraft-v3|Recraft V3|512||
vercel|recursive/flint-v1.0|Flint|262144||262144
vercel|reflection/beam|Beam 1.0|1048576||131072
vercel|reflection/beam-free|Beam 1.0 (Free)|1048576||131072
vercel|sakana/fugu-max|Fugu Max|1000000||1000000
vercel|sakana/fugu-ultra|Fugu Ultra|1000000||1000000
vercel|sakana/fugu-ultra-v2|Fugu Ultra v2|1000000||1000000
vercel|sakana/namazu|Sakana Namazu|256000||256000
vercel|scaledown/scaledown-extract-1|Extract-1|1000000||1000000
vercel|scaledown/scaledown-summarize-1|Summarize-1|1000000||1000
vercel|spacexai/grok-4.20-multi-agent|Grok 4.20 Multi-Agent|2000000||2000000
vercel|spacexai/grok-4.20-multi-agent-beta|Grok 4.20 Multi Agent Beta|2000000||2000000
vercel|spacexai/grok-4.20-non-reasoning|Grok 4.20 Non-Reasoning|2000000||2000000
vercel|spacexai/grok-4.20-non-reasoning-beta|Grok 4.20 Beta Non-Reasoning|2000000||2000000
vercel|spacexai/grok-4.20-reasoning|Grok 4.20 Reasoning|2000000||2000000
vercel|spacexai/grok-4.20-reasoning-beta|Grok 4.20 Beta Reasoning|2000000||2000000
vercel|spacexai/grok-4.3|Grok 4.3|1000000||1000000
vercel|spacexai/grok-4.5|Grok 4.5|500000||500000
vercel|spacexai/grok-4.6|Grok 4.6|500000||500000
vercel|spacexai/grok-4.7|Grok 4.7|500000||500000
vercel|spacexai/grok-build-0.1|Grok Build 0.1|256000||256000
vercel|spacexai/grok-imagine-image|Grok Imagine Image|16000||
vercel|spacexai/grok-imagine-image-2.0|Grok Imagine Image 2.0|64000||
vercel|spacexai/grok-imagine-video-1.5|Grok Imagine Video 1.5|1024||
vercel|spacexai/grok-imagine-video-1.5-lite|Grok Imagine Video 1.5 Lite|1024||
vercel|spacexai/grok-tts|Grok TTS|15000||15000
vercel|stealth/glyph-cluster|Glyph Cluster|256000||256000
vercel|stepfun/step-3.7-flash|Step 3.7 Flash|256000|256000|256000
vercel|stepfun/step-5-preview|Step 5 Preview|1000000||1000000
vercel|tencent/hy-mt2-lite|Tencent Hy-MT2-Lite|8000||4000
vercel|tencent/hy-mt2-plus|Tencent Hy-MT2-Plus|8000||4000
vercel|tencent/hy-mt2-pro|Tencent Hy-MT2-Pro|8000||4000
vercel|tencent/hy3|Hy3|262144||262144
vercel|tencent/hy4|Tencent Hy4|1024000||64000
vercel|tencent/hy4-flash|Tencent Hy4 Flash|1024000||64000
vercel|tencent/hy4-preview|Tencent Hy4 Preview|1024000||64000
vercel|thinkingmachines/inkling|Inkling|256000||256000
vercel|thinkingmachines/inkling-2-small|Inkling 2 Small|1048576||262144
vercel|thinkingmachines/inkling-small|Inkling Small|1000000||1000000
vercel|voyage/rerank-2.5|Voyage Rerank 2.5|32000||
vercel|voyage/rerank-2.5-lite|Voyage Rerank 2.5 Lite|32000||
vercel|voyage/rerank-3|Voyage Rerank 3|32000||
vercel|voyage/rerank-3-lite|Voyage Rerank 3 Lite|32000||
vercel|voyage/voyage-3-large|voyage-3-large|32000||
vercel|voyage/voyage-3.5|voyage-3.5|32000||
vercel|voyage/voyage-3.5-lite|voyage-3.5-lite|32000||
vercel|voyage/voyage-4|voyage-4|32000||
vercel|voyage/voyage-4-large|voyage-4-large|32000||
vercel|voyage/voyage-4-lite|voyage-4-lite|32000||
vercel|voyage/voyage-code-2|voyage-code-2|16000||
vercel|voyage/voyage-code-3|voyage-code-3|32000||
vercel|voyage/voyage-finance-2|voyage-finance-2|32000||
vercel|voyage/voyage-law-2|voyage-law-2|16000||
vercel|xiaomi/mimo-v2.6-flash|MiMo V2.6 Flash|1048576||131072
vercel|xiaomi/mimo-v2.6-pro|MiMo V2.6 Pro|1048576||131072
vercel|xiaomi/mimo-v2.6-pro-ultraspeed|MiMo V2.6 Pro UltraSpeed|1048576||131072
vercel|zai/glm-4.5|GLM 4.5|128000||96000
vercel|zai/glm-4.5-air|GLM 4.5 Air|128000||96000
vercel|zai/glm-4.5v|GLM 4.5V|66000||16000
vercel|zai/glm-4.6|GLM 4.6|200000||96000
vercel|zai/glm-4.7|GLM 4.7|200000||120000
vercel|zai/glm-4.7-flash|GLM 4.7 Flash|200000||131000
vercel|zai/glm-4.7-flashx|GLM 4.7 FlashX|200000||128000
vercel|zai/glm-5|GLM-5|202800||131100
vercel|zai/glm-5-turbo|GLM 5 Turbo|202800||131072
vercel|zai/glm-5.1|GLM 5.1|202800||64000
vercel|zai/glm-5.2|GLM 5.2|1000000||128000
vercel|zai/glm-5.2-fast|GLM 5.2 Fast|1000000||128000
vercel|zai/glm-5.3|GLM 5.3|1000000||1000000
vercel|zai/glm-5.3-fast|GLM 5.3 Fast|1048576||262144
vercel|zai/glm-5.3-flash|GLM 5.3 Flash|1000000||131000
vercel|zai/glm-5.3-flashx|GLM 5.3 FlashX|1000000||131072
vercel|zai/glm-5.3-flashx-legal|GLM 5.3 FlashX Legal|1000000||131072
vercel|zai/glm-5v-turbo|GLM 5V Turbo|200000||128000
verda|kimi-k3-1-pro|Kimi K3.1 Pro|1048576||1048576
vispark|vispark/vision-large|Vision Large|1000000||65536
vispark|vispark/vision-medium|Vision Medium|1000000||65536
vispark|vispark/vision-small|Vision Small|1000000||65536
vivgrid|claude-fable-5|Claude Fable 5|1000000||128000
vivgrid|claude-fable-5-1|Claude Fable 5.1|1000000||128000
vivgrid|claude-haiku-5-5|Claude Haiku 5.5|1000000||128000
vivgrid|claude-opus-5|Claude Opus 5|1000000||128000
vivgrid|claude-opus-5-5|Claude Opus 5.5|1000000||128000
vivgrid|claude-sonnet-5|Claude Sonnet 5|1000000||128000
vivgrid|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
vivgrid|deepseek-v3.2|DeepSeek-V3.2|128000||128000
vivgrid|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
vivgrid|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
vivgrid|deepseek-v4-pro-0813|DeepSeek V4 Pro 0813|1000000||384000
vivgrid|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
vivgrid|gemini-3.1-flash-lite-preview|Gemini 3.1 Flash Lite Preview|1048576||65536
vivgrid|gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048576||65536
vivgrid|gemini-3.7-flash|Gemini 3.7 Flash|1048576||65536
vivgrid|gemini-3.8-flash|Gemini 3.8 Flash|1048576||128000
vivgrid|glm-5.2|GLM-5.2|1000000||128000
vivgrid|glm-5.3|GLM-5.3|1000000||131072
vivgrid|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
vivgrid|gpt-5-mini|GPT-5 Mini|272000||128000
vivgrid|gpt-5.1-codex|GPT-5.1 Codex|400000|272000|128000
vivgrid|gpt-5.1-codex-max|GPT-5.1 Codex Max|400000|272000|128000
vivgrid|gpt-5.2-codex|GPT-5.2 Codex|400000|272000|128000
vivgrid|gpt-5.3-codex|GPT-5.3 Codex|400000|272000|128000
vivgrid|gpt-5.4|GPT-5.4|400000|272000|128000
vivgrid|gpt-5.4-mini|GPT-5.4 Mini|400000|272000|128000
vivgrid|gpt-5.4-nano|GPT-5.4 Nano|400000|272000|128000
vivgrid|gpt-5.5|GPT-5.5|1050000|922000|128000
vivgrid|gpt-5.6-luna|GPT 5.6 Luna|1050000|922000|128000
vivgrid|gpt-5.6-sol|GPT 5.6 Sol|1050000|922000|128000
vivgrid|gpt-5.6-terra|GPT 5.6 Terra|1050000|922000|128000
vivgrid|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
vivgrid|gpt-6-luna|GPT-6 Luna|1050000|922000|128000
vivgrid|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
vivgrid|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
vivgrid|gpt-6.1-terra|GPT-6.1 Terra|1050000|922000|128000
vivgrid|kimi-k3|Kimi K3|1000000||128000
vivgrid|viv-fast|Viv Fast|1000000||256000
volcengine|deepseek-v4-flash-ga-260731|DeepSeek V4 Flash 0731|1000000||384000
volcengine|deepseek-v4-pro-ga-260813|DeepSeek V4 Pro 0813|1000000||384000
volcengine|doubao-seed-1-6-251015|Seed 1.6|256000||64000
volcengine|doubao-seed-1-6-flash-250828|Seed 1.6 Flash|256000||32000
volcengine|doubao-seed-1-6-vision-250815|Seed 1.6 Vision|256000||32000
volcengine|doubao-seed-1-8-251228|Seed 1.8|256000||64000
volcengine|doubao-seed-2-0-code-preview-260215|Seed 2.0 Code|262144||131072
volcengine|doubao-seed-2-0-lite-260428|Seed 2.0 Lite|256000||131072
volcengine|doubao-seed-2-0-mini-260428|Seed 2.0 Mini|256000||131072
volcengine|doubao-seed-2-0-pro-260215|Seed 2.0 Pro|256000||128000
volcengine|doubao-seed-2-1-pro-260628|Seed 2.1 Pro|1024000||256000
volcengine|doubao-seed-2-1-turbo-260628|Seed 2.1 Turbo|256000||256000
volcengine|doubao-seed-character-260628|Seed Character|256000||256000
volcengine|doubao-seed-evolving|Seed Evolving|1024000||256000
volcengine|glm-5-2-260617|GLM-5.2|1000000||131072
volcengine|glm-5-3-flash-260828|GLM-5.3-Flash|1000000||131072
volcengine-coding-plan|deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
volcengine-coding-plan|deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
volcengine-coding-plan|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
volcengine-coding-plan|deepseek-v4.1-flash-economy|DeepSeek V4.1 Flash|1000000||384000
volcengine-coding-plan|doubao-seed-2.0-lite|Seed 2.0 Lite|256000||32000
volcengine-coding-plan|doubao-seed-2.0-mini|Seed 2.0 Mini|256000||131072
volcengine-coding-plan|doubao-seed-2.1-lite|Seed 2.1 Lite|1024000||256000
volcengine-coding-plan|doubao-seed-2.1-pro|Seed 2.1 Pro|1024000||256000
volcengine-coding-plan|doubao-seed-2.1-turbo|Seed 2.1 Turbo|256000||256000
volcengine-coding-plan|doubao-seed-evolving|Seed Evolving|1024000||256000
volcengine-coding-plan|glm-5.3|GLM-5.3|1000000||131072
volcengine-coding-plan|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
volcengine-coding-plan|kimi-k2.7-code|Kimi K2.7 Code|262144||262144
volcengine-coding-plan|kimi-k2.8-preview|Kimi K2.8 Preview|1048576||32768
volcengine-coding-plan|kimi-k3|Kimi K3|1048576||1048576
volcengine-coding-plan|kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
volcengine-coding-plan|minimax-m3|MiniMax-M3|1048576||512000
vultr|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||384000
vultr|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||384000
vultr|glm-5.2|GLM-5.2|1048576||131072
vultr|glm-5.3|GLM-5.3|1048576||131072
vultr|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
vultr|glm-5.x-menthol|GLM-5|202752||131072
vultr|laguna-s-2.1|Laguna S 2.1|1048576||32768
vultr|mimo-v2.6-flash-rl|MiMo-V2.6-Flash|1048576||131072
vultr|mimo-v2.6-pro-rl|MiMo-V2.6-Pro|1048576||131072
vultr|minimax-m3|MiniMax-M3|524288||512000
vultr|muse-glimmer-30b|Muse Glimmer 30B|131072||131072
vultr|nemotron-3-nano-omni-30b-a3b-reasoning|Nemotron 3 Nano Omni 30B A3B Reasoning|262144||65536
vultr|nemotron-3.5-content-safety|Nemotron 3.5 Content Safety|131072||8192
vultr|qwen3.8-27b|Qwen3.8 27B|262144||32768
vultr|qwen3.8-flash-next|Qwen3.8 Flash Next|262144||131072
wafer.ai|DeepSeek-V4-Flash-0423|DeepSeek V4 Flash 0423|1048576||384000
wafer.ai|DeepSeek-V4-Flash-0731-Fast|DeepSeek V4 Flash 0731 Fast|1048576||384000
wafer.ai|DeepSeek-V4-Pro|DeepSeek V4 Pro 0813|1048576||384000
wafer.ai|DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
wafer.ai|DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
wafer.ai|GLM-5.2||1048576||131072
wafer.ai|GLM-5.3||1048576||131072
wafer.ai|GLM-5.3-Flash||1048576||196608
wafer.ai|Kimi-K3|Kimi K3|1048576||1048576
wafer.ai|Kimi-K3.1-Pro|Kimi K3.1 Pro|1048576||1048576
wafer.ai|Qwen3.8-27B|Qwen3.8 27B|262144||32768
wallaby|moonshotai/kimi-k3|Kimi K3|1048576||1048576
wallaby|moonshotai/kimi-k3.1-pro|Kimi K3.1 Pro|1048576||1048576
wallaby|moonshotai/kimi-k3.1-pro-highspeed|Kimi K3.1 Pro Highspeed|1048576||1048576
wally|deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1048576||65536
wally|deepseek-v4-pro-fast|DeepSeek V4 Pro Fast|1048576||65536
wally|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||65536
wally|deepseek-v4.1-flash-1017|DeepSeek V4.1 Flash 1017|1048576||65536
wally|deepseek-v4.1-flash-fast|DeepSeek V4.1 Flash Fast|1048576||65536
wally|glm-5.3-fast|GLM-5.3 Fast|1048576||131072
wally|glm-5.3-flash|GLM-5.3-Flash|1048576||131072
wally|kimi-k3|Kimi K3|1048576||65536
wally|minimax-m3|MiniMax-M3|524287||131072
wandb|MiniMaxAI/MiniMax-M3|MiniMax M3|262144||262144
wandb|Qwen/Qwen3.6-35B-A3B|Qwen3.6 35B A3B|262144||262144
wandb|Qwen/Qwen3.8-27B|Qwen3.8 27B|262144||262144
wandb|deepseek-ai/DeepSeek-V3.1|DeepSeek V3.1|161000||161000
wandb|deepseek-ai/DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|262144||262144
wandb|deepseek-ai/DeepSeek-V4-Pro-0813|DeepSeek V4 Pro 0813|1048576||1048576
wandb|deepseek-ai/DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||1048576
wandb|deepseek-ai/DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||1048576
wandb|google/gemma-4-26B-A4B-it|Gemma 4 26B A4B|262144||262144
wandb|google/gemma-4-31B-it|Gemma 4 31B|262144||262144
wandb|ibm-granite/granite-4.2-8b|Granite 4.2 8B|131072||131072
wandb|meta-llama/Llama-3.1-8B-Instruct|Llama 3.1 8B|131072||131072
wandb|meta-llama/Llama-3.3-70B-Instruct|Llama 3.3 70B|128000||128000
wandb|moonshotai/Kimi-K2.6|Kimi K2.6|262144||262144
wandb|moonshotai/Kimi-K2.7-Code|Kimi K2.7 Code|262144||262144
wandb|nvidia/NVIDIA-Nemotron-3-Ultra-550B-A55B|Nemotron 3 Ultra|262144||262144
wandb|nvidia/NVIDIA-Nemotron-3.5-Lightning-30B-A3B|Nemotron 3.5 Lightning|262144||262144
wandb|nvidia/NVIDIA-Nemotron-3.5-Super-VL-120B-A12B|Nemotron 3.5 Super VL|1048576||1048576
wandb|openai/gpt-oss-120b|gpt-oss-120b|131072||131072
wandb|openai/gpt-oss-20b|gpt-oss-20b|131072||131072
wandb|reflection/Beam-1.0-501B-A23B|Beam 1.0 501B A23B|1048576||1048576
wandb|zai-org/GLM-5.2|GLM 5.2|1048576||1048576
wandb|zai-org/GLM-5.3|GLM 5.3|1048576||1048576
wandb|zai-org/GLM-5.3-Flash|GLM 5.3 Flash|1048576||1048576
watsonx|ibm/granite-4-h-small|Granite-4.0-H-Small|131072||131072
watsonx|meta-llama/llama-3-3-70b-instruct|Llama-3.3-70B-Instruct|131072||4096
watsonx|meta-llama/llama-4-maverick-17b-128e-instruct-fp8|Llama 4 Maverick 17B 128E Instruct FP8|131072||8192
watsonx|mistralai/mistral-small-3-1-24b-instruct-2503|Mistral Small 3.1 24B|131072||16384
watsonx|openai/gpt-oss-120b|GPT OSS 120B|131072||131072
watt|DeepSeek-V4-Flash|DeepSeek V4 Flash|1048576||384000
watt|DeepSeek-V4-Flash-0731|DeepSeek V4 Flash 0731|1048576||384000
watt|DeepSeek-V4-Pro|DeepSeek V4 Pro|1048576||384000
watt|DeepSeek-V4.1-Flash|DeepSeek V4.1 Flash|1048576||384000
watt|DeepSeek-V4.1-Flash-1017|DeepSeek V4.1 Flash 1017|1048576||384000
watt|GLM-5.1||202752||131072
watt|GLM-5.2||1048576||131072
watt|GLM-5.3||1048576||131072
watt|GLM-5.3-Flash||1048576||131072
watt|Hy4-preview|Hy4 preview|1048576||131072
watt|Kimi-K2.5|Kimi K2.5|271360||180224
watt|Kimi-K2.7-Code|Kimi K2.7 Code|271360||262144
watt|Kimi-K3|Kimi K3|1048576||1048576
watt|MiniMax-M3||524288||512000
watt|Qwen3.5-122B-A10B|Qwen3.5 122B-A10B|262144||65536
watt|Qwen3.5-27B|Qwen3.5 27B|262144||65536
watt|Qwen3.5-35B-A3B|Qwen3.5 35B-A3B|262144||65536
watt|Qwen3.5-397B-A17B|Qwen3.5 397B-A17B|262144||65536
xai|grok-4.20-0309-non-reasoning|Grok 4.20 (Non-Reasoning)|1000000||30000
xai|grok-4.20-0309-reasoning|Grok 4.20 (Reasoning)|1000000||30000
xai|grok-4.20-multi-agent-0309|Grok 4.20 Multi-Agent|1000000||30000
xai|grok-4.3|Grok 4.3|1000000||30000
xai|grok-4.5|Grok 4.5|500000||500000
xai|grok-4.6|Grok 4.6|500000||500000
xai|grok-4.7|Grok 4.7|500000||500000
xai|grok-build-0.1|Grok Build 0.1|256000||256000
xai|grok-imagine-image|Grok Imagine Image|16000||
xai|grok-imagine-video|Grok Imagine Video|1024||
xai|grok-imagine-video-1.5|Grok Imagine Video 1.5|1024||
xai|grok-imagine-video-1.5-lite|Grok Imagine Video 1.5 Lite|1024||
xiaomi|mimo-v2.5|MiMo-V2.5|1048576||131072
xiaomi|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
xiaomi|mimo-v2.5-pro-ultraspeed|MiMo-V2.5-Pro-UltraSpeed|1048576||131072
xiaomi|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
xiaomi|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
xiaomi|mimo-v2.6-pro-ultraspeed|MiMo-V2.6-Pro-UltraSpeed|1048576||131072
xiaomi-token-plan-ams|mimo-v2.5|MiMo-V2.5|1048576||131072
xiaomi-token-plan-ams|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
xiaomi-token-plan-ams|mimo-v2.5-tts|MiMo-V2.5-TTS|8192||8192
xiaomi-token-plan-ams|mimo-v2.5-tts-voiceclone|MiMo-V2.5-TTS-VoiceClone|8192||8192
xiaomi-token-plan-ams|mimo-v2.5-tts-voicedesign|MiMo-V2.5-TTS-VoiceDesign|8192||8192
xiaomi-token-plan-ams|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
xiaomi-token-plan-ams|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
xiaomi-token-plan-cn|mimo-v2.5|MiMo-V2.5|1048576||131072
xiaomi-token-plan-cn|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
xiaomi-token-plan-cn|mimo-v2.5-tts|MiMo-V2.5-TTS|8192||8192
xiaomi-token-plan-cn|mimo-v2.5-tts-voiceclone|MiMo-V2.5-TTS-VoiceClone|8192||8192
xiaomi-token-plan-cn|mimo-v2.5-tts-voicedesign|MiMo-V2.5-TTS-VoiceDesign|8192||8192
xiaomi-token-plan-cn|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
xiaomi-token-plan-cn|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
xiaomi-token-plan-sgp|mimo-v2.5|MiMo-V2.5|1048576||131072
xiaomi-token-plan-sgp|mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
xiaomi-token-plan-sgp|mimo-v2.5-tts|MiMo-V2.5-TTS|8192||8192
xiaomi-token-plan-sgp|mimo-v2.5-tts-voiceclone|MiMo-V2.5-TTS-VoiceClone|8192||8192
xiaomi-token-plan-sgp|mimo-v2.5-tts-voicedesign|MiMo-V2.5-TTS-VoiceDesign|8192||8192
xiaomi-token-plan-sgp|mimo-v2.6-flash|MiMo-V2.6-Flash|1048576||131072
xiaomi-token-plan-sgp|mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
xpersona|claude-fable-5|Claude Fable 5|1000000||128000
xpersona|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||128000
xpersona|claude-opus-4-8|Claude Opus 4.8|200000||128000
xpersona|claude-sonnet-4-6|Claude Sonnet 4.6|200000||128000
xpersona|gemini-3.5-flash|Gemini 3.5 Flash|1000000||128000
xpersona|gpt-5.4|GPT-5.4|1050000||128000
xpersona|gpt-5.4-mini|GPT-5.4 mini|272000||128000
xpersona|gpt-5.5|GPT-5.5|1050000||128000
xpersona|gpt-5.6|GPT-5.6|372000||128000
xpersona|gpt-5.6-sol|GPT-5.6 Sol|372000||128000
xpersona|gpt-5.6-terra|GPT-5.6 Terra|372000||128000
xpersona|xpersona-frieren-coder|Xpersona Frieren 1|1000000||384000
xpersona|xpersona-gpt-5.5|GPT-5.5|1000000||128000
xxapi|claude-fable-5|Claude Fable 5|1000000||128000
xxapi|claude-fable-5-1|Claude Fable 5.1|1000000||128000
xxapi|claude-haiku-4-5|Claude Haiku 4.5 (latest)|200000||64000
xxapi|claude-haiku-4-5-20251001|Claude Haiku 4.5|200000||64000
xxapi|claude-opus-4-7|Claude Opus 4.7|1000000||128000
xxapi|claude-opus-4-8|Claude Opus 4.8|1000000||128000
xxapi|claude-opus-5|Claude Opus 5|1000000||128000
xxapi|claude-opus-5-5|Claude Opus 5.5|1000000||128000
xxapi|claude-sonnet-5|Claude Sonnet 5|1000000||128000
xxapi|claude-sonnet-5-5|Claude Sonnet 5.5|1000000||128000
xxapi|gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
xxapi|gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
xxapi|gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
xxapi|gpt-6-astra|GPT-6 Astra|1050000|922000|128000
xxapi|gpt-6-sol|GPT-6 Sol|1050000|922000|128000
xxapi|gpt-6.1-sol|GPT-6.1 Sol|1050000|922000|128000
zai|glm-4.5|GLM-4.5|131072||98304
zai|glm-4.5-air|GLM-4.5-Air|131072||98304
zai|glm-4.5-flash|GLM-4.5-Flash|131072||98304
zai|glm-4.5v|GLM-4.5V|64000||16384
zai|glm-4.6|GLM-4.6|204800||131072
zai|glm-4.6v|GLM-4.6V|128000||32768
zai|glm-4.6v-flash|GLM-4.6V-Flash|128000||32768
zai|glm-4.7|GLM-4.7|204800||131072
zai|glm-4.7-flash|GLM-4.7-Flash|200000||131072
zai|glm-4.7-flashx|GLM-4.7-FlashX|200000||131072
zai|glm-5|GLM-5|204800||131072
zai|glm-5-turbo|GLM-5-Turbo|200000||131072
zai|glm-5.1|GLM-5.1|200000||131072
zai|glm-5.2|GLM-5.2|1000000||131072
zai|glm-5.3|GLM-5.3|1000000||131072
zai|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
zai|glm-5.3-flashx|GLM-5.3-FlashX|1000000||131072
zai|glm-5v-turbo|GLM-5V-Turbo|200000||131072
zai-coding-plan|glm-4.7|GLM-4.7|204800||131072
zai-coding-plan|glm-5-turbo|GLM-5-Turbo|200000||131072
zai-coding-plan|glm-5.2|GLM-5.2|1000000||131072
zai-coding-plan|glm-5.2-highspeed|GLM-5.2 Highspeed|1000000||131072
zai-coding-plan|glm-5.3|GLM-5.3|1000000||131072
zai-coding-plan|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
zai-coding-plan|glm-5.3-highspeed|GLM-5.3 Highspeed|1000000||131072
zeldoc|zdev|ZDev|1000000||131072
zenifra|zenifra/deepseek-v4-flash-0731|DeepSeek V4 Flash 0731|1000000||393216
zenifra|zenifra/deepseek-v4-pro|DeepSeek V4 Pro|1000000||393216
zenifra|zenifra/glm-5.1|GLM-5.1|202745||131072
zenifra|zenifra/glm-5.2|GLM-5.2|1048576||131072
zenifra|zenifra/kimi-k2.5|Kimi K2.5|229376||16384
zenifra|zenifra/kimi-k2.7-code|Kimi K2.7 Code|229376||16384
zenifra|zenifra/kimi-k3|Kimi K3|1048576||1048576
zenifra|zenifra/qwen3.6-flash|Qwen3.6 Flash|991808||65536
zenifra|zenifra/qwen3.6-plus|Qwen3.6 Plus|991808||65536
zenifra|zenifra/qwen3.7-max|Qwen3.7 Max|1000000||131072
zenifra|zenifra/qwen3.7-plus|Qwen3.7 Plus|1000000||131072
zenifra|zenifra/qwen3.8-flash|Qwen3.8 Flash|1000000||131072
zenifra|zenifra/qwen3.8-max|Qwen3.8 Max|1000000||131072
zenmux|anthropic/claude-fable-5|Claude Fable 5|1000000||128000
zenmux|anthropic/claude-fable-5.1|Claude Fable 5.1|1000000||128000
zenmux|anthropic/claude-haiku-4.5|Claude Haiku 4.5|200000||64000
zenmux|anthropic/claude-opus-4.1|Claude Opus 4.1|200000||32000
zenmux|anthropic/claude-opus-4.5|Claude Opus 4.5|200000||32000
zenmux|anthropic/claude-opus-4.6|Claude Opus 4.6|1000000||128000
zenmux|anthropic/claude-opus-4.7|Claude Opus 4.7|1000000||128000
zenmux|anthropic/claude-opus-4.8|Claude Opus 4.8|1000000||128000
zenmux|anthropic/claude-opus-5.5|Claude Opus 5.5|1000000||128000
zenmux|anthropic/claude-sonnet-4.5|Claude Sonnet 4.5|1000000||64000
zenmux|anthropic/claude-sonnet-4.6|Claude Sonnet 4.6|1000000||64000
zenmux|anthropic/claude-sonnet-5|Claude Sonnet 5|1000000||64000
zenmux|baidu/ernie-5.0-thinking-preview|ERNIE 5.0|128000||64000
zenmux|bytedance/doubao-seed-1.8|Doubao-Seed-1.8|256000||32000
zenmux|bytedance/doubao-seed-2.0-code|Doubao Seed 2.0 Code|256000||32000
zenmux|bytedance/doubao-seed-2.0-lite|Doubao-Seed-2.0-lite|256000||32000
zenmux|bytedance/doubao-seed-2.0-mini|Doubao-Seed-2.0-mini|256000||32000
zenmux|bytedance/doubao-seed-2.0-pro|Doubao-Seed-2.0-pro|256000||32000
zenmux|bytedance/doubao-seed-code|Doubao-Seed-Code|256000||32000
zenmux|deepseek/deepseek-v3.2|DeepSeek V3.2|128000||8000
zenmux|deepseek/deepseek-v3.2-exp|DeepSeek-V3.2-Exp|163000||64000
zenmux|deepseek/deepseek-v4-flash|DeepSeek V4 Flash|1000000||384000
zenmux|deepseek/deepseek-v4-pro|DeepSeek V4 Pro|1000000||384000
zenmux|deepseek/deepseek-v4.1-flash|DeepSeek V4.1 Flash|1000000||384000
zenmux|google/gemini-2.5-flash|Gemini 2.5 Flash|1048000||65535
zenmux|google/gemini-2.5-flash-lite|Gemini 2.5 Flash Lite|1048000||65535
zenmux|google/gemini-2.5-pro|Gemini 2.5 Pro|1048000||65535
zenmux|google/gemini-3-flash-preview|Gemini 3 Flash Preview|1048000||65535
zenmux|google/gemini-3.1-flash-lite|Gemini 3.1 Flash Lite|1048576||65536
zenmux|google/gemini-3.1-pro-preview|Gemini 3.1 Pro Preview|1048000||65535
zenmux|google/gemini-3.5-flash|Gemini 3.5 Flash|1048576||65536
zenmux|inclusionai/ring-2.6-1t|inclusionAI: Ring-2.6-1T|262000||65000
zenmux|minimax/minimax-m2|MiniMax M2|204000||128000
zenmux|minimax/minimax-m2.1|MiniMax M2.1|204000||131072
zenmux|minimax/minimax-m2.5|MiniMax M2.5|204800||131072
zenmux|minimax/minimax-m2.5-lightning|MiniMax M2.5 highspeed|204800||131072
zenmux|minimax/minimax-m2.7|MiniMax M2.7|204800||131070
zenmux|minimax/minimax-m2.7-highspeed|MiniMax M2.7 highspeed|204800||131070
zenmux|minimax/minimax-m3|MiniMax-M3|1000000||512000
zenmux|minimax/minimax-m3.1-flash|MiniMax-M3.1-Flash|1000000||512000
zenmux|moonshotai/kimi-k2.6|Kimi K2.6|262140||262140
zenmux|moonshotai/kimi-k2.7-code|Kimi K2.7 Code|262144||262144
zenmux|moonshotai/kimi-k2.7-code-highspeed|Kimi K2.7 Code HighSpeed|262144||262144
zenmux|moonshotai/kimi-k3|Kimi K3|1048576||1048576
zenmux|openai/chat-latest|Chat Latest (GPT-5.5 Instant)|400000|272000|128000
zenmux|openai/gpt-5|GPT-5|400000||128000
zenmux|openai/gpt-5-codex|GPT-5 Codex|400000||128000
zenmux|openai/gpt-5.1|GPT-5.1|400000||128000
zenmux|openai/gpt-5.1-codex|GPT-5.1-Codex|400000||128000
zenmux|openai/gpt-5.1-codex-mini|GPT-5.1-Codex-Mini|400000||100000
zenmux|openai/gpt-5.2|GPT-5.2|400000||128000
zenmux|openai/gpt-5.2-codex|GPT-5.2-Codex|400000||128000
zenmux|openai/gpt-5.2-pro|GPT-5.2-Pro|400000||128000
zenmux|openai/gpt-5.3-codex|GPT-5.3 Codex|400000||128000
zenmux|openai/gpt-5.4|GPT-5.4|1050000||128000
zenmux|openai/gpt-5.4-mini|GPT-5.4 Mini|400000||128000
zenmux|openai/gpt-5.4-nano|GPT-5.4 Nano|400000||128000
zenmux|openai/gpt-5.4-pro|GPT-5.4 Pro|1050000||128000
zenmux|openai/gpt-5.5|GPT-5.5|1050000|922000|128000
zenmux|openai/gpt-5.5-fast|GPT-5.5 Fast|1050000|922000|128000
zenmux|openai/gpt-5.5-pro|GPT-5.5 Pro|1050000|922000|128000
zenmux|openai/gpt-5.6-luna|GPT-5.6 Luna|1050000|922000|128000
zenmux|openai/gpt-5.6-sol|GPT-5.6 Sol|1050000|922000|128000
zenmux|openai/gpt-5.6-terra|GPT-5.6 Terra|1050000|922000|128000
zenmux|openai/gpt-6-astra|GPT-6 Astra|1050000|922000|128000
zenmux|openai/gpt-6-sol|GPT-6 Sol|1050000|922000|128000
zenmux|qwen/qwen3-coder-plus|Qwen3-Coder-Plus|1000000||64000
zenmux|qwen/qwen3-max|Qwen3-Max-Thinking|256000||64000
zenmux|qwen/qwen3.5-flash|Qwen3.5 Flash|1020000||1020000
zenmux|qwen/qwen3.5-plus|Qwen3.5 Plus|1000000||64000
zenmux|qwen/qwen3.6-plus|Qwen3.6-Plus|1000000||64000
zenmux|qwen/qwen3.7-max|Qwen3.7 Max|1000000||64000
zenmux|qwen/qwen3.7-plus|Qwen3.7 Plus|1000000||64000
zenmux|stepfun/step-3.5-flash|Step 3.5 Flash|256000||256000
zenmux|stepfun/step-3.7-flash|Step 3.7 Flash|256000|256000|256000
zenmux|volcengine/doubao-seed-1.8|Doubao-Seed-1.8|256000||64000
zenmux|volcengine/doubao-seed-2.0-code|Doubao Seed 2.0 Code|256000||32000
zenmux|volcengine/doubao-seed-2.0-lite|Doubao-Seed-2.0-lite|256000||64000
zenmux|volcengine/doubao-seed-2.0-mini|Doubao-Seed-2.0-mini|256000||64000
zenmux|volcengine/doubao-seed-2.0-pro|Doubao-Seed-2.0-pro|256000||64000
zenmux|volcengine/doubao-seed-code|Doubao-Seed-Code|256000||64000
zenmux|x-ai/grok-4.2-fast|Grok 4.2 Fast|2000000||30000
zenmux|x-ai/grok-4.2-fast-non-reasoning|Grok 4.2 Fast Non Reasoning|2000000||30000
zenmux|x-ai/grok-4.3|Grok 4.3|1000000||1000000
zenmux|x-ai/grok-4.5|Grok 4.5|500000||500000
zenmux|x-ai/grok-4.6|Grok 4.6|500000||500000
zenmux|x-ai/grok-build-0.1|Grok Build 0.1|256000||256000
zenmux|x-ai/grok-imagine-image-2.0|Grok Imagine Image 2.0|66000||
zenmux|x-ai/grok-voice-stt-1.0|Grok Voice STT 1.0|15000||15000
zenmux|x-ai/grok-voice-tts-1.0|Grok Voice TTS 1.0|15000||15000
zenmux|xiaomi/mimo-v2.5|MiMo-V2.5|1048576||131072
zenmux|xiaomi/mimo-v2.5-pro|MiMo-V2.5-Pro|1048576||131072
zenmux|xiaomi/mimo-v2.6-pro|MiMo-V2.6-Pro|1048576||131072
zenmux|z-ai/glm-4.5|GLM 4.5|128000||96000
zenmux|z-ai/glm-4.5-air|GLM 4.5 Air|128000||96000
zenmux|z-ai/glm-4.6|GLM 4.6|200000||128000
zenmux|z-ai/glm-4.6v|GLM 4.6V|200000||128000
zenmux|z-ai/glm-4.6v-flash|GLM 4.6V FlashX|200000||128000
zenmux|z-ai/glm-4.6v-flash-free|GLM 4.6V Flash (Free)|200000||128000
zenmux|z-ai/glm-4.7|GLM 4.7|200000||128000
zenmux|z-ai/glm-4.7-flash-free|GLM 4.7 Flash (Free)|200000||128000
zenmux|z-ai/glm-4.7-flashx|GLM 4.7 FlashX|200000||128000
zenmux|z-ai/glm-5|GLM 5|200000||128000
zenmux|z-ai/glm-5-turbo|GLM 5 Turbo|200000||128000
zenmux|z-ai/glm-5.1|GLM 5.1|200000||128000
zenmux|z-ai/glm-5.2|GLM 5.2|1000000||128000
zenmux|z-ai/glm-5.3|GLM 5.3|1000000||128000
zenmux|z-ai/glm-5.3-flash|GLM 5.3 Flash|1000000||128000
zenmux|z-ai/glm-5.3-flashx|GLM 5.3 FlashX|1000000||128000
zenmux|z-ai/glm-5v-turbo|GLM 5V Turbo|200000||128000
zenmux|z-ai/glm-image|GLM-Image|10240||
zerogpu|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||65536
zerogpu|glm-5.3-flash|GLM-5.3-Flash|1048576||32768
zerogpu|gpt-4.1-mini|GPT-4.1 mini|1047576||32768
zerogpu|gpt-5.4-nano|GPT-5.4 nano|400000|272000|128000
zerogpu|gpt-5.6-luna|GPT-5.6 Luna|272000||128000
zerogpu|gpt-oss-120b|GPT OSS 120B|131072||131072
zerogpu|llama-3.1-8b-instruct-fast|Llama-3.1-8B-Instruct|131072||8192
zerogpu|qwen3-30b-a3b-fp8|Qwen3 30B A3B|32768||16384
zerogpu|qwen3.6-35b-a3b|Qwen3.6 35B-A3B|262144||16384
zhipuai|glm-4.5|GLM-4.5|131072||98304
zhipuai|glm-4.5-air|GLM-4.5-Air|131072||98304
zhipuai|glm-4.5-flash|GLM-4.5-Flash|131072||98304
zhipuai|glm-4.5v|GLM-4.5V|64000||16384
zhipuai|glm-4.6|GLM-4.6|204800||131072
zhipuai|glm-4.6v|GLM-4.6V|128000||32768
zhipuai|glm-4.6v-flash|GLM-4.6V-Flash|128000||32768
zhipuai|glm-4.7|GLM-4.7|204800||131072
zhipuai|glm-4.7-flash|GLM-4.7-Flash|200000||131072
zhipuai|glm-4.7-flashx|GLM-4.7-FlashX|200000||131072
zhipuai|glm-5|GLM-5|204800||131072
zhipuai|glm-5.1|GLM-5.1|200000||131072
zhipuai|glm-5.2|GLM-5.2|1000000||131072
zhipuai|glm-5.3|GLM-5.3|1000000||131072
zhipuai|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
zhipuai|glm-5.3-flashx|GLM-5.3-FlashX|1000000||131072
zhipuai|glm-5v-turbo|GLM-5V-Turbo|200000||131072
zhipuai-coding-plan|glm-4.6v|GLM-4.6V|128000||32768
zhipuai-coding-plan|glm-5.3|GLM-5.3|1000000||131072
zhipuai-coding-plan|glm-5.3-flash|GLM-5.3-Flash|1000000||131072
zhipuai-coding-plan|glm-5.3-highspeed|GLM-5.3 Highspeed|1000000||131072
zro|deepseek-v4.1-flash|DeepSeek V4.1 Flash|1048576||64000
zro|dolly1-security|Dolly 1 Security|1048576||64000
zro|dolly2-security|Dolly 2 Security|1048576||131000
zro|glm-5.3|GLM-5.3|1048576||131000
zro|glm-5.3-flash|GLM-5.3-Flash|1048576||64000
`
